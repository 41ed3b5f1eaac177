/*
 * Signs each request for services that check a signature, and sorts what comes back into done,
 * refused or failed. A table of operations becomes plain functions, and each of them goes through
 * request, which adds the user's id to the payload, signs the result and sends it with exchange.
 * What is signed and what is sent must stay the same object, so changes to the payload belong
 * before that point. Nothing is kept between calls: user id and token are asked for anew each
 * time.
 */
import { hmac } from '@noble/hashes/hmac.js'
import { sha256 } from '@noble/hashes/sha2.js'
import { bytesToHex, utf8ToBytes } from '@noble/hashes/utils.js'
import { writeQuery } from '@common/service/query'
import type { Parameters } from '@common/service/signature'
import type { ClientEnvironment } from '../environment'
import { withQuery } from './addresses'
import type { Method } from './apiClient'
import { exchange, type HttpFailure } from './http'
import type { Failed, Outcome } from './outcome'

export interface SignedApiOptions {
  /** Names the client in the log: "kefuClient". */
  name: string
  /**
   * Joined to an operation's url as plain text, so one of the two must bring the slash between
   * them.
   */
  baseURL: string
  signing: { secret: string; appId: number }
  /**
   * A falsy answer, 0 and the empty string included, sends the request without a uid.
   */
  getUserId: () => string | number | undefined | Promise<string | number | undefined>
  getAccessToken?: () => string
  /** Milliseconds. */
  timeout?: number
}

type Operation = string | { url: string; method: Method }

/**
 * Speaks with the services beside the memo service, which know a client by a signature over the whole body.
 * It shows the user nothing: the views that call it do.
 */
export class SignedApiClient {
  constructor(
    private readonly environment: Pick<ClientEnvironment, 'clock' | 'fetch' | 'log'>,
    private readonly options: SignedApiOptions,
  ) {}

  /** Makes a function of each operation: `{ getList: '/list' }` gives `getList({ page: 1 })`. */
  createApiMethods<Name extends string>(
    operations: Record<Name, Operation>,
  ): Record<Name, <Data = unknown>(payload?: Parameters) => Promise<Outcome<Data>>> {
    const methods = Object.entries<Operation>(operations).map(([name, operation]) => {
      // A bare string means POST; a GET has to be written in the object form.
      const { url, method } =
        typeof operation === 'string' ? { url: operation, method: 'POST' as const } : operation
      const call = async (payload?: Parameters) => {
        const outcome = await this.request(method, url, payload)
        if (outcome.kind !== 'done')
          this.environment.log.error(`API request failed for ${url}:`, outcome.message)
        return outcome
      }
      return [name, call]
    })
    return Object.fromEntries(methods)
  }

  async request<Data>(method: Method, url: string, payload: Parameters = {}): Promise<Outcome<Data>> {
    const { baseURL, signing, getUserId, getAccessToken, timeout = 30_000 } = this.options
    const uid = await getUserId()
    // Spread last, so the user's id replaces a uid that the caller put into the payload, and
    // merged before signing, so the signature covers it.
    const sent = uid ? { ...payload, uid } : payload
    const token = getAccessToken?.()
    const isRead = method === 'GET'
    // A GET carries its payload in the query and has no body, yet its signature is still made over
    // the JSON form of that payload.
    const reply = await exchange(this.environment, {
      method,
      address: withQuery(baseURL + url, isRead ? writeQuery(sent) : ''),
      // The very text that is signed.
      body: isRead ? undefined : JSON.stringify(sent),
      headers: {
        'Content-Type': 'application/json',
        ...(token ? { token } : {}),
        Authorization: `Bearer ${createSign(sent, signing.secret)}`,
        AppID: String(signing.appId),
      },
      timeout,
    })
    if (reply.kind === 'failure') return this.fail(reply)
    const { status, body } = reply
    // A proxy may have answered, with a page of its own.
    if (typeof body !== 'object' || body === null)
      return this.fail({ reason: 'not-the-service', status, body })
    // An answer without a code is taken whole as the data: the array [1, 2] comes back as done
    // with [1, 2].
    if (!('code' in body)) return { kind: 'done', data: body as Data, message: '' }
    const { code, message = '', data } = body as { code: number; message?: string; data?: Data }
    // Compared strictly: a code of "0" as text would count as refused.
    if (code === 0) return { kind: 'done', data: data as Data, message }
    this.environment.log.error(`${this.options.name} business error:`, code, message)
    return { kind: 'refused', code, message: message || FAILED, data }
  }

  /**
   * Without a status no HTTP answer arrived, so the log speaks of the network; with one, 401 is
   * told apart from the other HTTP errors.
   */
  private fail({ reason, status, body, error }: Omit<HttpFailure, 'kind'>): Failed {
    const { log } = this.environment
    const { name } = this.options
    log.error('Response Error:', reason, status ?? error)
    if (status === undefined) log.error(`${name} network error:`, error ?? reason)
    else log.error(`${name} ${status === 401 ? 'auth' : 'HTTP'} error:`, status, body)
    return { kind: 'failed', reason, status, body, message: FAILED }
  }
}

const FAILED = '请求失败'

/** HMAC-SHA256 over the Base64 form of the payload's JSON. */
export function createSign(payload: object, secret: string): string {
  // Encoded as UTF-8 first because btoa throws on characters above 255, such as Chinese text. The
  // payload { a: 1 } becomes {"a":1} and then eyJhIjoxfQ==.
  const bytes = utf8ToBytes(JSON.stringify(payload))
  const base64 = btoa(Array.from(bytes, (byte) => String.fromCharCode(byte)).join(''))
  // The HMAC runs over the Base64 letters themselves, not over the bytes they stand for, and comes
  // out as 64 hex digits.
  return bytesToHex(hmac(sha256, utf8ToBytes(secret), utf8ToBytes(base64)))
}
