/** Quotes that stand in a memo as "&quot;", or escaped once more as "&amp;quot;". */

const ENTITY = /&(amp;)?(?:(quot|apos)|#0*(34|39)|#x0*(22|27));/gi
/** Tags are passed over: inside an attribute a real quote would end it. */
const TAG_OR_ENTITY = new RegExp(`<[^>]*>?|${ENTITY.source}`, 'gi')

const quoteOf = (label: string) => (/quot|34|22/.test(label) ? '"' : "'")

function replaceEntities(content: string, replace: (label: string) => string): string {
  if (!content.includes('&')) return content
  const draw = (match: string, twice?: string, name?: string, decimal?: string, hex?: string) =>
    match.startsWith('<')
      ? match
      : replace(`&${twice ?? ''}${name ?? (decimal ? `#${decimal}` : `#x${hex}`)};`.toLowerCase())
  const end = content.lastIndexOf('>') + 1
  return content.slice(0, end).replace(TAG_OR_ENTITY, draw) + content.slice(end).replace(ENTITY, draw)
}

export const decodeQuoteEntities = (content: string): string => replaceEntities(content, quoteOf)

/** In the order in which they first occur. */
export function reportQuoteEntities(
  content: string,
): { entity: string; replacement: string; count: number }[] {
  const counts = new Map<string, number>()
  replaceEntities(content, (label) => {
    counts.set(label, (counts.get(label) ?? 0) + 1)
    return label
  })
  return [...counts].map(([entity, count]) => ({ entity, replacement: quoteOf(entity), count }))
}
