/**
 * Escapes text for markup, ampersands first so that later entities stay whole.
 */
export const asMarkup = (text: string): string =>
  text.replaceAll('&', '&amp;').replaceAll('<', '&lt;').replaceAll('>', '&gt;')
