/** The last word of a text in Latin letters, if it is not the only one. */
const LAST_WORD = /(?<=[^\s,;:]|^[,;:])[\s,;:]+[\p{Script=Latin}\d'’]{0,20}$/u
const WORD_SIGN = /[\p{Script=Latin}\d'’]/u

/** The beginning of a text, on one line: so many characters at most, then "…". It ends between words where it can. */
export function shorten(text: string, length: number): string {
  const characters = Array.from(text.replace(/\s+/g, ' ').trim())
  if (characters.length <= length) return characters.join('')
  const beginning = characters.slice(0, length).join('')
  return `${WORD_SIGN.test(characters[length]!) ? beginning.replace(LAST_WORD, '') : beginning.trimEnd()}…`
}
