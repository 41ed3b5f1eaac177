/** What counts as a web address in a text, for every place that makes a link of it. */
import { memoUrls } from '../pages/memoAddress'

/** Addresses hold none of these as they stand. */
const FULL_WIDTH_SIGNS = '。，、；：！？…—～（）【】《》〈〉「」『』“”‘’'
const CHINESE = '\\u3400-\\u9FFF'
/** Nor does markup, which also writes some of them in this way. */
const NO_ENTITY = '(?!&(?:[lg]t|quot|nbsp|#39);)'
const SIGN = `${NO_ENTITY}[^\\s<>"'()[\\]{}${FULL_WIDTH_SIGNS}${CHINESE}]`
/**
 * Chinese sentences go on right behind an address, without a space. Its own Chinese begins a part of it, as in
 * "/wiki/茶", or has more of the address behind it, as in "/2026年报.pdf". Never may both be true of one sign: each
 * would double the ways to read what stands in a bracket that nothing closes.
 */
const CHINESE_SIGN = `(?<![A-Za-z\\d])[${CHINESE}]|(?<=[A-Za-z\\d])[${CHINESE}](?=[${CHINESE}]*[-._/=&?#%][A-Za-z\\d%])`
const INSIDE = `(?:${SIGN}|${CHINESE_SIGN})`
/** A bracket that was opened inside belongs to the address, as in "/wiki/Tea_(drink)"; one around it doesn't. */
const REST = `(?:${INSIDE}|\\(${INSIDE}*\\)|\\[${INSIDE}*\\]|\\{${INSIDE}*\\})+(?<![.,;:!?])`

/** A pattern's source, to be joined with others. */
export const WEB_ADDRESS = `[hH][tT][tT][pP][sS]?://(?!/)${REST}`
/** The same without its "https://". */
export const BARE_WEB_ADDRESS = `\\b[wW]{3}\\.(?![./])${REST}`

/** Finds the addresses that say "https://" or "http://". A sentence's end behind one is no part of the match. */
export const webAddresses = (): RegExp => new RegExp(WEB_ADDRESS, 'g')

/**
 * An address for another program, which may be of any make. Without a bound, each letter of "a.a.a.…" would be looked
 * at as the beginning of one, up to the end of the text.
 */
const OTHER_ADDRESS = `(?:\\b[A-Za-z](?:(?!https?://)[A-Za-z0-9+.-]){0,60}://|mailto:)(?:${NO_ENTITY}[^\\s<>${FULL_WIDTH_SIGNS}])+(?<![.,;:!?()[\\]{}'"])`

/**
 * All that a card makes a link of: one of our memos (first group: its slug), a web address (second), or an address for
 * another program. No "#" in it begins a tag. It finds the same in a text and in its markup.
 */
export const ADDRESS = `${memoUrls().source}|(${WEB_ADDRESS}|${BARE_WEB_ADDRESS})|${OTHER_ADDRESS}`

export interface TextPiece {
  text: string
  isAddress: boolean
  /** Of an address that leads to a memo. */
  slug?: string
}

const MEMO_OR_WEB_ADDRESS = new RegExp(`${memoUrls().source}|${WEB_ADDRESS}`, 'g')

/** The pieces, joined, are the text again. */
export function splitAtAddresses(text: string): TextPiece[] {
  const pieces: TextPiece[] = []
  let end = 0
  for (const { 0: address, 1: slug, index } of text.matchAll(MEMO_OR_WEB_ADDRESS)) {
    if (index > end) pieces.push({ text: text.slice(end, index), isAddress: false })
    pieces.push({ text: address, isAddress: true, slug })
    end = index + address.length
  }
  if (end < text.length) pieces.push({ text: text.slice(end), isAddress: false })
  return pieces
}
