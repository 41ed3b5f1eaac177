/** As a text stands in the markup that editors write: its quotes stay as they are. */
export const escapeText = (text: string): string =>
  text.replaceAll('&', '&amp;').replaceAll('<', '&lt;').replaceAll('>', '&gt;')

/** How much text a memo may hold, counted in its markup without the tags. */
export const MOST_CHARACTERS = 30_000

/**
 * Puts a text in the place of each tag. It takes as long as the markup is: a pattern alone would look from each "<" that
 * is never closed to the end.
 */
export function replaceTags(markup: string, draw: (tag: string) => string): string {
  const end = markup.lastIndexOf('>') + 1
  return markup.slice(0, end).replace(/<[^>]*>/g, draw) + markup.slice(end)
}
