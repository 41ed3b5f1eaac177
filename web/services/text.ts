/** Small operations on texts. */
import { textOf } from '@common/memos/markup'

const ESCAPED: Record<string, string> = {
  '&': '&amp;',
  '<': '&lt;',
  '>': '&gt;',
  '"': '&quot;',
  "'": '&#39;',
}

export const escapeHtml = (text: string) => text.replace(/[&<>"']/g, (sign) => ESCAPED[sign] ?? sign)
/** Leaves apostrophes as they are. */
export const escapeHtmlLite = (text: string) => text.replace(/[&<>"]/g, (sign) => ESCAPED[sign] ?? sign)

const UNESCAPED: [entity: string, sign: string][] = [
  ['&lt;', '<'],
  ['&gt;', '>'],
  ['&amp;', '&'],
  ['&quot;', '"'],
  ['&#39;', "'"],
  ['&nbsp;', ' '],
  ['&middot;', '·'],
]

/** One entity after the other, in this order: memos that were escaped twice by mistake read well again. */
export const unescapeHtml = (text: string) =>
  text.includes('&')
    ? UNESCAPED.reduce((result, [entity, sign]) => result.replaceAll(entity, sign), text)
    : text

/** The text of a memo's HTML on one line, for places that only mention the memo. */
export const plainTextOf = (html: string): string => textOf(html).replace(/\s+/g, ' ')

const EAST_ASIAN = /[\p{Script=Han}\p{Script=Hiragana}\p{Script=Katakana}\p{Script=Hangul}]/u

/**
 * For the element that holds a memo's text. It is written in any direction, and where no sign is East Asian, its
 * language is unknown: then quotes and apostrophes are not drawn as wide as a Chinese character.
 */
export const textAttributes = (text: string | undefined): { dir: 'auto'; lang?: '' } =>
  text && !EAST_ASIAN.test(text) ? { dir: 'auto', lang: '' } : { dir: 'auto' }

/**
 * What can stand right before a "#" or "@" that begins a tag or a link to a memo, as a part of a pattern. Chinese has no
 * blank there, but one of its words or signs, or an emoji. In "C#" and "ana@example.org" nothing begins.
 */
export const BEFORE_SIGN = '[\\s\\u2010-\\u2027\\u2E80-\\uFFFC]'
/** They end what is looked for behind an "@": without blanks, all the rest of a Chinese text would belong to it. */
export const PAUSES = '，。、；：！？'

/** Puts a backslash before every sign that means something in a pattern. */
export const escapeExprSpecialWord = (text: string): string =>
  text.replace(/[-/\\^$*+?.()|[\]{}]/g, (sign) => `\\${sign}`)

export interface TextPart {
  text: string
  isHit: boolean
}

/** Cuts a text where one of the words stands, in any letter case. */
export function markWords(text: string, words: readonly string[]): TextPart[] {
  const literal = words.filter(Boolean).map(escapeExprSpecialWord)
  if (!literal.length) return [{ text, isHit: false }]
  return text
    .split(new RegExp(`(${literal.join('|')})`, 'gi'))
    .map((part, index) => ({ text: part, isHit: index % 2 === 1 }))
    .filter((part) => part.text)
}

/** Whether a text holds nothing but ASCII letters, digits, "_" and punctuation. */
export const isAsciiWord = (text: string): boolean => /^[\w\p{P}]+$/u.test(text)
