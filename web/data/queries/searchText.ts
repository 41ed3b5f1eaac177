/** The text that a search looks at: what the reader sees, in small letters. */
import { textOf } from '@common/memos/markup'

/**
 * Turkish has an "i" with and one without a dot, both small and large. Whoever searches writes any of them. Text from a
 * PDF or from a Mac's file names has "ü" as two characters, and keyboards write one.
 */
export const smallLetters = (text: string): string =>
  text
    .normalize()
    .toLowerCase()
    .replace(/i\u0307|ı/g, 'i')

export const searchText = (content: string | null | undefined): string => smallLetters(textOf(content))

/** The words of a search, each of which must occur. */
export const searchWords = (search: string | null | undefined): string[] =>
  smallLetters(search ?? '')
    .split(/\s+/)
    .filter(Boolean)

export const hasWords = (text: string, words: readonly string[]): boolean =>
  words.every((word) => text.includes(word))
