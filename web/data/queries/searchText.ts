/** The text that a search looks at: what the reader sees, in small letters. */

import { replaceTags } from '@common/memos/markup'

/** Where one of these ends, so does a word. */
const BREAKS = /<\/(?:p|li|h\d|blockquote|pre|div)>|<br[^>]*>/gi
const MARKUP = /<[^>]+>?/g
const ENTITY = /&(?:#(\d+)|#x([\da-f]+)|(amp|lt|gt|quot|apos|nbsp));/gi

const NAMED: Record<string, string> = { amp: '&', lt: '<', gt: '>', quot: '"', apos: "'", nbsp: ' ' }
const LAST_CODE_POINT = 0x10ffff

function decode(entity: string, decimal?: string, hexadecimal?: string, name?: string): string {
  if (name) return NAMED[name.toLowerCase()]!
  const code = decimal ? parseInt(decimal, 10) : parseInt(hexadecimal!, 16)
  return code <= LAST_CODE_POINT ? String.fromCodePoint(code) : entity
}

export const decodeEntities = (text: string): string => text.replace(ENTITY, decode)

/** Turkish has an "i" with and one without a dot, both small and large. Whoever searches writes any of them. */
export const smallLetters = (text: string): string => text.toLowerCase().replace(/i\u0307|ı/g, 'i')

export function searchText(content: string | null | undefined): string {
  let text = content ?? ''
  if (text.includes('<')) text = replaceTags(replaceTags(text, '\n', BREAKS), '', MARKUP)
  if (text.includes('&')) text = decodeEntities(text)
  return smallLetters(text)
}

/** The words of a search, each of which must occur. */
export const searchWords = (search: string | null | undefined): string[] =>
  smallLetters(search ?? '')
    .split(/\s+/)
    .filter(Boolean)

export const hasWords = (text: string, words: readonly string[]): boolean =>
  words.every((word) => text.includes(word))
