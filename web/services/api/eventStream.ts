import type { Parameters } from '@common/service/signature'
import type { Method } from './apiClient'

/** One message of a stream. */
export interface SseMessage {
  data: string
  /** "message" unless the service names another. */
  type: string
  lastEventId: string | null
}

export interface StreamOptions {
  /** Replaces the address below which the path lies. */
  baseUrl?: string
  /** POST by default. */
  method?: Method
  /** Sent as JSON; the signed `queryParams` then travel in the address. */
  body?: unknown
  queryParams?: Parameters
  useQueryParams?: boolean
  headers?: Record<string, string>
}

/** A stream of messages from the service. It never connects again by itself. */
export interface EventStream {
  /** 0 connecting, 1 open, 2 closed. */
  readonly readyState: 0 | 1 | 2
  readonly lastEventId: string | null
  onmessage: (message: SseMessage) => void
  onerror: (failure: StreamFailure) => void
  addEventListener(type: 'message', listener: (message: SseMessage) => void): void
  addEventListener(type: 'error', listener: (failure: StreamFailure) => void): void
  removeEventListener(type: 'message', listener: (message: SseMessage) => void): void
  removeEventListener(type: 'error', listener: (failure: StreamFailure) => void): void
  /** Nothing arrives after this. */
  close(): void
}

/** Why a stream ended: the service's refusal (`code`), an HTTP status, or the connection. */
export interface StreamFailure {
  message: string
  code?: number
  status?: number
  [field: string]: unknown
}
