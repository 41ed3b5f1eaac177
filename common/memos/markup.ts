/** As a text stands in the markup that editors write: its quotes stay as they are. */
export const escapeText = (text: string): string =>
  text.replaceAll('&', '&amp;').replaceAll('<', '&lt;').replaceAll('>', '&gt;')

/** How much text a memo may hold, counted in its markup without the tags. */
export const MOST_CHARACTERS = 30_000

/**
 * Puts a text in the place of each tag, or of those that a pattern finds. It takes as long as the markup is: a pattern
 * alone would look from each "<" that is never closed to the end.
 */
export function replaceMarkup(
  markup: string,
  draw: string | ((tag: string) => string),
  tags = /<[^>]*>?/g,
): string {
  const end = markup.lastIndexOf('>') + 1
  return markup.slice(0, end).replace(tags, draw as string) + markup.slice(end)
}

/** Entities stay as they are written: it is for counting. */
export const withoutMarkup = (markup: string | null | undefined): string => replaceMarkup(markup ?? '', '')

const ENTITY = /&(?:#(\d+)|#x([\da-f]+)|(amp|lt|gt|quot|apos|nbsp));/gi
const NAMED: Record<string, string> = { amp: '&', lt: '<', gt: '>', quot: '"', apos: "'", nbsp: ' ' }
const LAST_CODE_POINT = 0x10ffff

function decode(entity: string, decimal?: string, hexadecimal?: string, name?: string): string {
  if (name) return NAMED[name.toLowerCase()]!
  const code = decimal ? parseInt(decimal, 10) : parseInt(hexadecimal!, 16)
  return code <= LAST_CODE_POINT ? String.fromCodePoint(code) : entity
}

export const decodeEntities = (text: string): string => text.replace(ENTITY, decode)

const LINE_ENDS = /<(?:\/(?:p|li|h\d|blockquote|pre|div)|[uo]l|br)\b[^<>]*>/gi

/** What a reader sees of a memo, on lines as there. */
export function textOf(content: string | null | undefined): string {
  const text = content?.includes('<')
    ? withoutMarkup(replaceMarkup(content, '\n', LINE_ENDS))
    : (content ?? '')
  return (text.includes('&') ? decodeEntities(text) : text).trim()
}
