export type PageQuery = Record<string, string>

/** A route's query: a router gives lists where a key stands twice. */
export type RouteQuery = Record<string, string | null | undefined | readonly (string | null)[]>

/** The parameters of an address, those behind its hash included. */
export function getUrlQuery(address: string): PageQuery {
  const [page = '', route = ''] = address.split('#', 2)
  const read = (part: string) => new URLSearchParams(part.includes('?') ? part.slice(part.indexOf('?')) : '')
  return Object.fromEntries([...read(page), ...read(route)])
}

/** The address's parameters, overlaid with the route's. */
export function mergeQuery(address: string, route: RouteQuery = {}): PageQuery {
  const merged = getUrlQuery(address)
  for (const [key, value] of Object.entries(route)) {
    const text = Array.isArray(value) ? value.at(-1) : (value as string | null | undefined)
    if (text !== null && text !== undefined) merged[key] = text
  }
  return merged
}

/** A merged parameter, or the fallback where it is missing or empty. */
export const getMergedQueryParam = <Fallback = null>(
  key: string,
  address: string,
  route: RouteQuery = {},
  fallback: Fallback = null as Fallback,
): string | Fallback => mergeQuery(address, route)[key] || fallback

/**
 * The address without these parameters, whether they stand before the hash or behind it. They are known as
 * `getUrlQuery` knows them: "%74oken" is "token" too.
 */
export const removeParameters = (address: string, ...names: string[]): string =>
  address
    .split('#')
    .map((part) => {
      const [page, ...query] = part.split('?')
      const isKept = (pair: string) =>
        pair && ![...new URLSearchParams(`?${pair}`).keys()].some((name) => names.includes(name))
      const kept = query.join('?').split('&').filter(isKept).join('&')
      return kept ? `${page}?${kept}` : page
    })
    .join('#')

/** The address without the tokens that somebody handed over in it. */
export const removeAuthTokenParams = (address: string): string =>
  removeParameters(address, 'token', 'refresh_token')
