/** Small operations on texts. */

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
  UNESCAPED.reduce((result, [entity, sign]) => result.replaceAll(entity, sign), text)

/** Whether a text holds nothing but ASCII letters, digits, "_" and punctuation. */
export const isAsciiWord = (text: string): boolean => /^[\w\p{P}]+$/u.test(text)
