import type { Clock } from '../clock'
import { loggedPath, type ServiceRequest } from '../http/exchange'
import { readParameters } from '../http/parameters'

export interface LoggedRequest {
  method: string
  /** Without the query. */
  path: string
  /** The parameters, from the query or the body, with secrets masked. */
  body: unknown
  /** Epoch milliseconds. */
  at: number
}

/** More than any test looks at, and little enough to keep. */
const KEPT_REQUESTS = 20_000
const SECRET = /password|token|secret|verify_code|captcha_code$/i

/** Remembers the requests, so that a test can ask what a client sent. */
export function createRequestLog(clock: Clock) {
  let requests: { request: ServiceRequest; at: number }[] = []
  return {
    add(request: ServiceRequest): void {
      requests.push({ request, at: clock.now() })
      if (requests.length > KEPT_REQUESTS) requests = requests.slice(-KEPT_REQUESTS / 2)
    },
    clear: () => void (requests = []),
    // Parsed only when somebody asks: a pull of 100,000 memos should not pay for it.
    list: (): LoggedRequest[] =>
      requests.map(({ request, at }) => {
        const path = loggedPath(request.url)
        const [, query = ''] = request.url.split('?', 2)
        return { method: request.method, path, body: mask(readParameters(request, query)?.all ?? null), at }
      }),
  }
}

function mask(value: unknown): unknown {
  if (Array.isArray(value)) return value.map(mask)
  if (typeof value !== 'object' || value === null) return value
  return Object.fromEntries(
    Object.entries(value).map(([key, inner]) => [key, SECRET.test(key) ? '***' : mask(inner)]),
  )
}
