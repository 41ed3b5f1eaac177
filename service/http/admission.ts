import type { ServiceRequest } from './exchange'

/** The page server may run on any port, so it tells its origin; the client's own windows have a fixed one. */
const WINDOW_ORIGIN = 'kovra://.'

export interface Visitors {
  /** The host name under which the service answers: "127.0.0.1:4610". */
  host: string
  pageOrigins: ReadonlySet<string>
}

/**
 * Listening on the loopback address alone keeps out neither web pages, which can send requests there or let
 * their own name point at it, nor other users of the machine. So a request must name this host, and one that a
 * page sends must come from a page of the client.
 */
export function isAdmitted({ headers, url }: ServiceRequest, { host, pageOrigins }: Visitors): boolean {
  if (headers.host !== host) return false
  if (headers.origin === undefined) return true
  if (url.startsWith('/_')) return false
  return headers.origin === WINDOW_ORIGIN || pageOrigins.has(headers.origin)
}

const ALLOWED_HEADERS =
  'authorization, content-type, platform, device-model, device-id, time-zone, x-client-request-id, accept, range, token, appid'

/** The headers that let a page of the client read the answer. */
export function pageHeaders({ method, headers }: ServiceRequest): Record<string, string> {
  if (headers.origin === undefined) return { vary: 'origin' }
  const allowed = { 'access-control-allow-origin': headers.origin, vary: 'origin' }
  if (method !== 'OPTIONS')
    return { ...allowed, 'access-control-expose-headers': 'retry-after, content-range' }
  return {
    ...allowed,
    'access-control-allow-methods': 'GET, HEAD, POST, PUT, PATCH, DELETE',
    'access-control-allow-headers': ALLOWED_HEADERS,
    'access-control-max-age': '7200',
  }
}
