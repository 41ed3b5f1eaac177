/**
 * Figure references: "图2" in a memo means the second of its pictures and videos. Stored they are links of a
 * class of their own, `<a class="kovra-img-ref" data-seq="2">图2</a>`.
 */
export const IMAGE_REF_CLASS = 'kovra-img-ref'

export interface ImageRef {
  /** The place among the memo's pictures and videos, from 1. */
  seq: number
  /** As written. */
  text: string
}

const NUMERALS = '一二三四五六七八九十'
const REFERENCE = new RegExp(`图(?:[ \u00A0]?([1-9])|([${NUMERALS}]))$`)

/** The reference that a text ends with. What follows may not continue its number or begin a Latin word. */
export function detectImageRef(
  textBefore: string,
  nextCharacter: string | undefined,
  mediaCount: number | undefined,
): ImageRef | null {
  if (!mediaCount || /^[a-z0-9]/i.test(nextCharacter ?? '')) return null
  const [text, digit, numeral] = REFERENCE.exec(textBefore) ?? []
  if (!text) return null
  const seq = digit ? Number(digit) : NUMERALS.indexOf(numeral!) + 1
  return seq <= mediaCount ? { seq, text } : null
}
