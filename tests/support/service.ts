import { mkdtemp, rm } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { Readable } from 'node:stream'
import { LOCAL_SIGNING_SECRET } from '@common/pages/configuration'
import type { ApiResponse, ServerAuth } from '@common/service/answer'
import { writeQuery } from '@common/service/query'
import type { ServiceMemo } from '@common/service/records'
import { signParameters, type Parameters } from '@common/service/signature'
import type { ControlAccount } from '../../service/control/basics.control'
import type { Fault } from '../../service/control/faults'
import type { ControlMemo } from '../../service/control/memos'
import type { LoggedRequest } from '../../service/control/requestLog'
import type { Mail } from '../../service/outbox'
import type { AiScript } from '../../service/simulation/ai'
import type { OutsideMove } from '../../service/simulation/outside'
import { startService, type Service, type ServiceOptions } from '../../service/startService'

/** A real service of a test's own, and what a test may ask of it. */
export interface TestService extends Service {
  /**
   * A fetch that reaches the service without a socket, for clients in the same process. The host in an
   * address doesn't matter. A connection that breaks fails like a browser's.
   */
  fetch: typeof globalThis.fetch
  /** Sends one signed request, `call('GET', '/api/v1/user/me')`, as the device that a token belongs to. */
  call<Data = unknown>(
    method: string,
    path: string,
    parameters?: Parameters,
    accessToken?: string,
  ): Promise<ApiResponse<Data>>
  /** Sends any control request, such as one that a subject brings: `control('POST', 'clock', { advance })`. */
  control<Answer = unknown>(method: string, path: string, body?: object): Promise<Answer>
  /** Makes an account. Without a password it is there at once, but nobody can sign in to it by the form. */
  addAccount(account: ControlAccount): Promise<{ id: number }>
  /** Signs a device in to an account, without form or captcha. */
  signIn(email: string): Promise<ServerAuth>
  /** A token of the older form, which a client trades for a session. */
  legacyToken(email: string): Promise<string>
  /** Writes memos as another client would, up to 100,000 at once. Answers their slugs. */
  addMemos(email: string, memos: readonly ControlMemo[]): Promise<string[]>
  /** All memos that are stored, deleted ones included, oldest first. Their dates are in UTC. */
  memos(email: string): Promise<ServiceMemo[]>
  /** Lets the next requests to a path go wrong. */
  fail(fault: Fault): Promise<void>
  /** Ends all faults. */
  heal(): Promise<void>
  /** What clients sent since the start, or since `forgetRequests`. */
  requests(): Promise<LoggedRequest[]>
  forgetRequests(): Promise<void>
  /** Moves the service's clock on by milliseconds, and runs what falls due. Access tokens last half an hour. */
  advanceClock(duration: number): Promise<void>
  /** Milliseconds between the pieces of an account's simulated answers: 0 for none, null for the natural pace. */
  setAiPace(email: string, pace: number | null): Promise<void>
  /** Says what the account's next simulated answer is. */
  scriptAi(email: string, script: AiScript): Promise<void>
  /** Plays another company: `{ party: 'wechat', state: 'scanned', email }`. */
  playOutside<Answer = unknown>(move: OutsideMove): Promise<Answer>
  /** What the picture of a captcha shows. */
  captcha(codeKey: string): Promise<string>
  /** The code in the newest mail to an address. */
  mailedCode(email: string): Promise<string>
}

/**
 * Starts the service for one test. By default it listens on a free port and keeps its data in a folder that goes
 * with it; `{ folder: null, port: null }` needs neither and is the fastest.
 */
export async function startTestService(options: Partial<ServiceOptions> = {}): Promise<TestService> {
  const ownFolder = options.folder === undefined ? await mkdtemp(join(tmpdir(), 'kovra-service-')) : null
  const service = await startService({ folder: ownFolder, port: 0, control: true, ...options })
  const fetch = fetchFrom(service)

  async function control<Answer>(method: string, path: string, body?: object): Promise<Answer> {
    const response = await fetch(`/_control/${path}`, { method, body: body && JSON.stringify(body) })
    if (!response.ok) throw new Error(await response.text())
    return (await response.json()) as Answer
  }

  return {
    ...service,
    fetch,
    control,
    async call<Data>(method: string, path: string, parameters: Parameters = {}, accessToken = '') {
      const signed = { ...parameters, sign: signParameters(parameters, LOCAL_SIGNING_SECRET) }
      const headers = { authorization: `Bearer ${accessToken}`, 'content-type': 'application/json' }
      const response = await (method === 'GET'
        ? fetch(`${path}?${writeQuery(signed)}`, { headers })
        : fetch(path, { method, headers, body: JSON.stringify(signed) }))
      return (await response.json()) as ApiResponse<Data>
    },
    addAccount: (account) => control('POST', 'accounts', account),
    signIn: (email) => control('POST', 'session', { email }),
    legacyToken: async (email) =>
      (await control<ServerAuth>('POST', 'session', { email, legacy: true })).access_token,
    addMemos: async (email, memos) =>
      (await control<{ slugs: string[] }>('POST', 'memos', { email, memos })).slugs,
    memos: (email) => control('GET', `memos?email=${encodeURIComponent(email)}`),
    fail: (fault) => control('POST', 'faults', fault),
    heal: () => control('DELETE', 'faults'),
    requests: () => control('GET', 'requests'),
    forgetRequests: () => control('DELETE', 'requests'),
    advanceClock: (advance) => control('POST', 'clock', { advance }),
    setAiPace: (email, pace) => control('POST', 'ai', { email, pace }),
    scriptAi: (email, script) => control('POST', 'ai', { email, ...script }),
    playOutside: (move) => control('POST', 'outside', move),
    captcha: async (codeKey) =>
      (await control<{ code: string }>('GET', `captcha?code_key=${encodeURIComponent(codeKey)}`)).code,
    async mailedCode(email) {
      const mails = await control<Mail[]>('GET', 'mails')
      const code = /\d{6}/.exec(mails.findLast(({ to }) => to === email)?.text ?? '')
      if (!code) throw new Error(`No mail with a code for ${email}`)
      return code[0]
    },
    async close() {
      await service.close()
      if (ownFolder) await rm(ownFolder, { recursive: true, force: true })
    },
  }
}

function fetchFrom(service: Service): typeof globalThis.fetch {
  return async (input, init) => {
    const request = new Request(typeof input === 'string' ? new URL(input, service.address) : input, init)
    const answered = await service.handle({
      method: request.method,
      url: request.url.slice(new URL(request.url).origin.length),
      headers: Object.fromEntries(request.headers),
      body: new Uint8Array(await request.arrayBuffer()),
    })
    request.signal.throwIfAborted()
    if (!answered) throw new TypeError('Failed to fetch')
    const { status, headers, body } = answered
    return new Response(
      isWhole(body) ? body || null : (Readable.toWeb(Readable.from(body)) as ReadableStream),
      {
        status,
        headers,
      },
    )
  }
}

const isWhole = (body: unknown): body is string | Uint8Array<ArrayBuffer> =>
  typeof body === 'string' || body instanceof Uint8Array
