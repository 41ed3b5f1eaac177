import type { ServerAuth } from '@common/service/answer'

export interface ReceivedRequest {
  method: string
  /** Without origin and query. */
  path: string
  /** From the query or from the JSON body. */
  parameters: Record<string, unknown>
  headers: Record<string, string>
  address: string
}

/** What an endpoint answers: an envelope, a whole response, or "nothing" for a connection that breaks. */
export type ScriptedAnswer = { code: number; message?: string; data?: unknown } | Response | 'nothing'

type Endpoint = (request: ReceivedRequest) => ScriptedAnswer | Promise<ScriptedAnswer>

/**
 * A service in a few lines, for tests that need its exact words. Tests of what the client and the service do
 * together run against the real local service.
 */
export class ScriptedService {
  readonly requests: ReceivedRequest[] = []

  constructor(readonly endpoints: Record<string, Endpoint> = {}) {}

  readonly fetch: typeof globalThis.fetch = async (address, options) => {
    const url = new URL(String(address))
    const body = typeof options?.body === 'string' ? (JSON.parse(options.body || '{}') as object) : {}
    const request: ReceivedRequest = {
      method: options?.method ?? 'GET',
      path: url.pathname,
      parameters: { ...Object.fromEntries(url.searchParams), ...body },
      headers: Object.fromEntries(new Headers(options?.headers)),
      address: String(address),
    }
    this.requests.push(request)
    const answer = await this.endpoints[request.path]?.(request)
    if (answer === undefined) return new Response('Not found', { status: 404 })
    if (answer === 'nothing') throw new TypeError('Failed to fetch')
    return answer instanceof Response ? answer : Response.json({ message: '', data: null, ...answer })
  }

  requestsTo(path: string): ReceivedRequest[] {
    return this.requests.filter((request) => request.path === path)
  }
}

/** The tokens of a session, as the service gives them. */
export const testAuth = (changes: Partial<ServerAuth> = {}): ServerAuth => ({
  access_token: 'access 1',
  refresh_token: 'refresh 1',
  expires_in: 1800,
  ...changes,
})
