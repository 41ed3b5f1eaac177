const PATHS_OF_SOURCES = new Map([
  ['notify', 'notify'],
  ['wechat', 'wechat_input'],
])

/** The place in the phone app that matches what the page shows. */
export function appAddressOf({
  slug,
  tag,
  source,
}: {
  slug?: string
  tag?: string
  source: string | null
}): string {
  if (slug) return `kovra://memo/${encodeURIComponent(slug)}`
  if (tag) return `kovra://tag/${encodeURIComponent(tag)}`
  return `kovra://${PATHS_OF_SOURCES.get(source ?? '') ?? 'home'}`
}
