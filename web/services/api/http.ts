import { isNumber, isRecord } from '@common/checks'
import type { ClientEnvironment } from '../environment'
import type { Method } from './apiClient'
import type { FailureReason } from './outcome'

export interface HttpRequest {
  method: Method | 'HEAD'
  mode?: RequestMode
  address: string
  headers: Record<string, string>
  body?: string | FormData
  /** Milliseconds. */
  timeout: number
  signal?: AbortSignal
}

/** The service's envelope. */
export interface HttpAnswer {
  kind: 'answer'
  code: number
  message: string
  data: unknown
  error?: unknown
}

export interface HttpFailure {
  kind: 'failure'
  reason: FailureReason
  status?: number
  statusText?: string
  /** JSON as a value, all else as text. */
  body?: unknown
  /** Seconds for which the service asks to be left alone. */
  retryAfter?: number
  error?: unknown
}

type Wire = Pick<ClientEnvironment, 'clock' | 'fetch'>

/** Sends one request to the service and reads the answer. Never rejects. */
export async function sendRequest(
  wire: Wire,
  request: HttpRequest,
  { isBare = false } = {},
): Promise<HttpAnswer | HttpFailure> {
  const reply = await exchange(wire, request)
  if (reply.kind === 'failure') return reply
  const { status, statusText, body } = reply
  if (isBare && isRecord(body) && !('code' in body))
    return { kind: 'answer', code: 0, message: '', data: body }
  if (!isEnvelope(body)) return { kind: 'failure', reason: 'not-the-service', status, statusText, body }
  const { code, message, data, error } = body
  return { kind: 'answer', code: Number(code), message: String(message ?? ''), data, error }
}

export interface HttpReply {
  kind: 'reply'
  status: number
  statusText: string
  body: unknown
}

/** Sends one request to anybody. An HTTP status of success is a reply, whatever it says. Never rejects. */
export async function exchange(
  { clock, fetch }: Wire,
  { address, timeout, signal, ...request }: HttpRequest,
): Promise<HttpReply | HttpFailure> {
  const abort = new AbortController()
  let reason: FailureReason = 'no-answer'
  const stop = (why: FailureReason) => {
    reason = why
    abort.abort()
  }
  const giveUp = () => stop('aborted')
  const timer = clock.setTimeout(() => stop('timeout'), timeout)
  signal?.addEventListener('abort', giveUp)
  if (signal?.aborted) giveUp()
  try {
    const response = await fetch(address, {
      ...request,
      credentials: 'omit',
      cache: 'no-store',
      signal: abort.signal,
    })
    const { status, statusText, headers } = response
    const body = await readBody(response)
    if (response.ok) return { kind: 'reply', status, statusText, body }
    const retryAfter = Number(headers.get('retry-after')) || undefined
    return { kind: 'failure', reason: 'bad-status', status, statusText, body, retryAfter }
  } catch (error) {
    return { kind: 'failure', reason, error }
  } finally {
    clock.clearTimeout(timer)
    signal?.removeEventListener('abort', giveUp)
  }
}

async function readBody(response: Response): Promise<unknown> {
  if (!response.headers.get('content-type')?.includes('json')) return response.text()
  try {
    return await response.json()
  } catch (error) {
    if (error instanceof SyntaxError) return ''
    throw error
  }
}

// Whoever stands between page and service may answer too, with a page of its own and a friendly 200.
const isEnvelope = (
  body: unknown,
): body is { code: unknown; message?: unknown; data?: unknown; error?: unknown } =>
  isRecord(body) && body.code !== null && isNumber(Number(body.code))
