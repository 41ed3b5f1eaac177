import type { Parameters, ParameterValue } from '@common/service/signature'
import type { ApiEnvironment } from '../environment'
import type { EventStream, StreamOptions } from './eventStream'
import type { Outcome } from './outcome'

export type Method = 'GET' | 'POST' | 'PUT' | 'PATCH' | 'DELETE'

export interface RequestOptions {
  /** Shows the user nothing, whatever happens. "failures" still shows what the service refuses. */
  silent?: boolean | 'failures'
  /** Neither renews the token first nor sends again after a rejected one. */
  noAuthRetry?: boolean
  /** Sends the parameters as the body whatever the method: a DELETE with a list, for instance. */
  useBody?: boolean
  /** Sent as the body, unchanged. The signed parameters then travel in the address. */
  rawBody?: string
  /** The endpoint answers its record itself, without the envelope. Refusals may still come in one. */
  isBare?: boolean
  /** Sends the parameters form-encoded instead of as JSON. */
  isForm?: boolean
  /** Sends a form with this file instead of JSON, and waits longer for the answer. */
  file?: { content: Blob; name: string }
  headers?: Record<string, string>
  forceWebPlatform?: boolean
  /** Milliseconds. */
  timeout?: number
  signal?: AbortSignal
}

/**
 * The one road from a page to the service. Requests never reject: their outcome says whether the
 * service did it, refused it, or whether the request failed on the way. What the user should know has
 * been shown by then, unless the request is silent.
 */
export interface ApiClient {
  /** A path such as "/user/me" goes to the first generation of the service's interface. */
  call<Data = unknown>(
    method: Method,
    path: string,
    parameters?: Parameters,
    options?: RequestOptions,
  ): Promise<Outcome<Data>>
  get: Shorthand
  post: Shorthand
  put: Shorthand
  patch: Shorthand
  delete: Shorthand
  /** `call` that shows nothing. */
  callPromise: ApiClient['call']
  /** `call` on the second generation, for signing in: a rejected token is the answer there. */
  callAuthV2: ApiClient['call']
  /** `call` on the second generation. */
  callInsightV2: ApiClient['call']
  callMemoVersionsV2: ApiClient['call']

  /** Creates a memo, or changes the one with this slug. */
  callMemoWrite<Data = unknown>(
    slug: string | null,
    memo: Parameters,
    options?: RequestOptions,
  ): Promise<Outcome<Data>>
  /**
   * `callMemoWrite` for many memos, each with its slug unless it is new. Only a service that takes several memos at a
   * time knows it (`memosPerRequest`); it answers with an envelope for each.
   */
  callMemoBatchWrite(memos: readonly Parameters[], options?: RequestOptions): Promise<Outcome>
  callMemoDelete(slug: string, options?: RequestOptions): Promise<Outcome>
  callMemoBatchDelete<Data = unknown>(
    slugs: readonly string[],
    options?: RequestOptions,
  ): Promise<Outcome<Data>>
  /** An unsigned request to another host. It carries no token. */
  callOtherDomain<Data = unknown>(
    method: Method,
    address: string,
    parameters?: Parameters,
  ): Promise<Outcome<Data>>

  /** A stream that is already connecting. */
  createEventSource(path: string, parameters?: Parameters, options?: StreamOptions): EventStream
  createInsightTaskEventSource(address: string, parameters?: Parameters): EventStream

  getApiEnv(): ApiEnvironment
  /** "https://…/api/v1" */
  baseUrl(): string
  /** "https://…/api/v2" */
  baseUrlV2(): string
  /** Whether the address belongs to the service itself; only those may learn the token. */
  isOwnApiUrl(address: string): boolean
  /** Parameters with those that every request carries, and the signature over all of them. */
  prepareParams(
    parameters?: Parameters,
    path?: string,
    options?: Pick<RequestOptions, 'forceWebPlatform'>,
  ): Record<string, ParameterValue>
  buildCommonHeaders(): Record<string, string>
}

type Shorthand = <Data = unknown>(
  path: string,
  parameters?: Parameters,
  options?: RequestOptions,
) => Promise<Outcome<Data>>
