import { messageOf } from '@common/errors'
import { ServiceCode } from '@common/service/answer'
import type { ClientEnvironment } from '../environment'
import type { Method } from './apiClient'
import type { EventStream, SseMessage, StreamFailure } from './eventStream'
import { createSseParser } from './sseParser'

export interface StreamRequest {
  method: Method
  address: string
  body?: string
  headers: Record<string, string>
  /** Waits for a token that is still good, so that a stream opened after a long sleep isn't rejected. */
  authorize(): Promise<Record<string, string>>
  /** Gets a new token in place of the rejected one. Answers whether there is one to try. */
  recover?(): Promise<boolean>
}

const isTokenRejected = ({ code }: StreamFailure) =>
  Number(code) === ServiceCode.tokenRejected || Number(code) === ServiceCode.tokenExpired

const CLOSED_EARLY = 'SSE stream closed before a terminal event'

/**
 * Reads a stream of messages over an ordinary request, which unlike the platform's own event source can
 * carry a token and a body. It connects when it is made, and once more if its token is rejected. Who wants to
 * resume makes a new one.
 */
export class FetchEventSource implements EventStream {
  readyState: 0 | 1 | 2 = 0
  lastEventId: string | null = null

  private readonly abort = new AbortController()
  private readonly listeners = {
    message: new Set<(message: SseMessage) => void>(),
    error: new Set<(failure: StreamFailure) => void>(),
  }

  constructor(
    private readonly environment: Pick<ClientEnvironment, 'fetch' | 'log'>,
    request: StreamRequest,
  ) {
    void this.run(request)
  }

  onmessage = (message: SseMessage): void => this.listeners.message.forEach((listener) => listener(message))
  onerror = (failure: StreamFailure): void => this.listeners.error.forEach((listener) => listener(failure))

  addEventListener(type: 'message' | 'error', listener: (value: never) => void): void {
    this.listeners[type].add(listener as never)
  }

  removeEventListener(type: 'message' | 'error', listener: (value: never) => void): void {
    this.listeners[type].delete(listener as never)
  }

  close(): void {
    if (this.readyState === 2) return
    this.readyState = 2
    this.abort.abort()
  }

  private async run({ recover, ...request }: StreamRequest): Promise<void> {
    const withNewToken = async (refusal: StreamFailure) =>
      isTokenRejected(refusal) && (await recover?.().catch(() => false))
        ? this.connectAndRead(request)
        : refusal
    const failure = await this.connectAndRead(request)
      .then(withNewToken)
      .catch((error: unknown) => {
        if (this.readyState !== 2) this.environment.log.error('Fetch error:', error)
        return { message: messageOf(error) }
      })
    // Whoever closed the stream need not hear that it ended.
    if (this.readyState === 2) return
    if (this.readyState === 1) this.readyState = 2
    this.onerror(failure)
  }

  /** Answers why the stream ended: its owner closes it at the last message, so any other end is a failure. */
  private async connectAndRead({
    address,
    authorize,
    headers,
    ...request
  }: StreamRequest): Promise<StreamFailure> {
    const { signal } = this.abort
    const authorization = await authorize()
    if (signal.aborted) return { message: CLOSED_EARLY }
    const accept = { ...authorization, Accept: 'text/event-stream', ...headers }
    const response = await this.environment.fetch(address, {
      ...request,
      headers: accept,
      credentials: 'omit',
      signal,
    })
    if (response.status !== 200) return readFailure(response, { status: response.status })
    if (!response.headers.get('content-type')?.includes('text/event-stream') || !response.body)
      return readFailure(response)

    this.readyState = 1
    const parse = createSseParser((message) => this.deliver(message))
    const decoder = new TextDecoder()
    const reader = response.body.getReader()
    for (;;) {
      const { done, value } = await reader.read()
      if (done || signal.aborted) break
      parse(decoder.decode(value, { stream: true }))
    }
    if (!signal.aborted) this.environment.log.error(CLOSED_EARLY)
    return { message: CLOSED_EARLY }
  }

  private deliver(message: SseMessage): void {
    if (message.data.includes('\uFFFD'))
      this.environment.log.warn('Detected possible encoding issues in SSE data')
    this.onmessage(message)
    this.lastEventId = message.lastEventId ?? this.lastEventId
  }
}

/** The service's own words when it answered with its envelope instead of a stream. */
async function readFailure(response: Response, details: { status?: number } = {}): Promise<StreamFailure> {
  const body: unknown = await response.json().catch(() => null)
  const words = typeof body === 'object' && body !== null ? body : {}
  return { message: 'Failed to connect', ...words, ...details }
}
