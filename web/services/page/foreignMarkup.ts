/**
 * What markup from others may not do by itself, wherever it is shown: load something, which tells its writer that it
 * is read and can carry a text away, or lead the page elsewhere.
 */
import type { UponSanitizeAttributeHookEvent } from 'dompurify'

/**
 * They load what they show, dress the page or move in it without end, or are read in one way here and in another there.
 * Pictures load something too: each sanitiser has its own answer to them.
 */
export const FORBIDDEN_ELEMENTS = [
  ...['picture', 'source', 'video', 'audio', 'track', 'image', 'feImage'],
  ...['style', 'math', 'template', 'map', 'area', 'marquee'],
]

const LOADING_ATTRIBUTES = new Set(['srcset', 'poster', 'background', 'ping'])
/** In a style sheet's values. A name can be written with backslashes too. */
const LOADING_VALUE = /\\|url\(|image-set\(/i
/** Browsers skip these in addresses. */
const SKIPPED_IN_ADDRESSES = /[\u0000-\u0020\u007F]/g

export const withoutSkipped = (address: string): string => address.replace(SKIPPED_IN_ADDRESSES, '')

export function actsByItself(
  element: Element,
  { attrName, attrValue }: UponSanitizeAttributeHookEvent,
): boolean {
  if (LOADING_ATTRIBUTES.has(attrName)) return true
  // An address behind "#" is a route of the client.
  if (attrName.endsWith('href') && element.localName === 'a') return withoutSkipped(attrValue).startsWith('#')
  const isDrawing = element.namespaceURI === 'http://www.w3.org/2000/svg'
  return (isDrawing || attrName === 'style') && LOADING_VALUE.test(attrValue)
}
