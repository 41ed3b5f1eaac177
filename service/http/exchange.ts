/** A request as it arrived, whether over a socket or from a test in the same process. */
export interface ServiceRequest {
  method: string
  /** Path and query, without the host. */
  url: string
  /** Names in lower case. */
  headers: Record<string, string | undefined>
  body: Uint8Array
}

export interface ServiceResponse {
  status: number
  headers: Record<string, string>
  /** A sequence is sent piece by piece, as an event stream for instance. */
  body: string | Uint8Array | AsyncIterable<string | Uint8Array>
}

/** In bytes: room for a form or a long note, which anybody may send. */
export const SMALL_BODY = 256 * 1024
/** Room for the largest video that a memo may carry, and its form. */
export const LARGEST_UPLOAD = 510 * 1024 * 1024

/** Without the query, and without the secret that the path of a web hook is. */
export const loggedPath = (url = '') => url.split('?')[0]!.replace(/^\/iwh\/.*/, '/iwh/…')

export function jsonResponse(value: unknown, status = 200): ServiceResponse {
  return {
    status,
    headers: { 'content-type': 'application/json; charset=utf-8' },
    body: JSON.stringify(value),
  }
}
