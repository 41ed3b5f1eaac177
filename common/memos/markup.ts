/** As a text stands in the markup that editors write: its quotes stay as they are. */
export const escapeText = (text: string): string =>
  text.replaceAll('&', '&amp;').replaceAll('<', '&lt;').replaceAll('>', '&gt;')

/** How much text a memo may hold, counted in its markup without the tags. */
export const MOST_CHARACTERS = 30_000
