import { splitAtAddresses } from '@common/memos/webAddresses'
import { getMemoUrl } from '@common/pages/memoAddress'
import { shorten } from './shorten'

/** How an address of any length counts. Readers see only its host, or a mark for a memo. */
const ADDRESS_LENGTH = 12

/** What somebody wrote stays text in a Markdown document, and an address in it still leads there. */
export const asMarkdownText = (text: string): string =>
  splitAtAddresses(text)
    .map((piece) => {
      if (piece.slug) return `[MEMO](${getMemoUrl(piece.slug)})`
      return piece.isAddress ? `<${piece.text}>` : piece.text.replace(/[\\`*_~[\]<>&|#=]/g, '\\$&')
    })
    .join('')

/** The beginning of a text, so many characters at most. An address is there whole or not at all. */
export function beginningOf(text: string, length: number): string {
  const pieces = splitAtAddresses(text.replace(/\s+/g, ' ').trim())
  let left = length
  let beginning = ''
  for (const piece of pieces) {
    const size = piece.isAddress ? ADDRESS_LENGTH : Array.from(piece.text).length
    if (size > left) {
      // A blank behind an address is part of the sentence.
      const [blank] = /^\s?/.exec(piece.text)!
      const part = piece.isAddress ? '' : blank + shorten(piece.text, left).replace(/…$/, '')
      return `${(beginning + part).trimEnd()}…`
    }
    beginning += piece.text
    left -= size
  }
  return beginning
}

/** A memo as reports and the agent quote it, in Markdown. */
export const quoteOf = (text: string, length: number): string => asMarkdownText(beginningOf(text, length))
