/** As a text stands in the markup that editors write: its quotes stay as they are. */
export const escapeText = (text: string): string =>
  text.replaceAll('&', '&amp;').replaceAll('<', '&lt;').replaceAll('>', '&gt;')

/** How much text a memo may hold, counted in its markup without the tags. */
export const MOST_CHARACTERS = 30_000

/**
 * Puts a text in the place of each tag, or of those that a pattern finds. It takes as long as the markup is: a pattern
 * alone would look from each "<" that is never closed to the end.
 */
export function replaceTags(
  markup: string,
  draw: string | ((tag: string) => string),
  tags = /<[^>]*>?/g,
): string {
  const end = markup.lastIndexOf('>') + 1
  return markup.slice(0, end).replace(tags, draw as string) + markup.slice(end)
}

export const withoutTags = (markup: string): string => replaceTags(markup, '')
