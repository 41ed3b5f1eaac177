import { isRecord, parseJson } from '@common/checks'
import {
  digestOfToken,
  nameOfPass,
  proofAnswer,
  proofQuestion,
  TOKEN_PROOF_PATH,
} from '@common/service/tokenProof'
import type { TextStorage } from '../environment'
import { SESSION_KEYS, storedTokens } from '../session/authStorage'

/** A stranger may never answer. */
const PROOF_TIMEOUT_MS = 30_000

/** A port of this machine, which any program can take once the service has ended. Elsewhere https tells who answers. */
const LOCAL_SERVICE = /^http:\/\/(?:127\.0\.0\.1|localhost|\[::1\])(?::\d+)?(?=\/)/
/** Videos and attachments go there with a leave for that alone. It is no token of the session, and proves nothing. */
const UPLOADS = /^\/(?:objects|support-files)\//

const PASS = /^[\w-]+\.[\w-]+$/

function tokenIn({ pathname }: URL, { headers: sentHeaders, body }: RequestInit): string {
  if (UPLOADS.test(pathname)) return ''
  const headers = new Headers(sentHeaders)
  // The bearer of a signed request is its signature, which no service knows. Its token has a header of its own.
  if (headers.has('appid')) return headers.get('token') ?? ''
  const [, bearer] = /^Bearer (.+)$/.exec(headers.get('authorization') ?? '') ?? []
  if (bearer) return bearer
  const sent = typeof body === 'string' && body.includes('"refresh_token"') ? parseJson(body) : null
  return isRecord(sent) ? String(sent.refresh_token ?? '') : ''
}

/** Nothing was sent, because the service that this page began with doesn't answer any more. */
export class ServiceIsGone extends TypeError {}

export interface GuardOptions {
  /** Holds the session, and beside it that its service has shown itself. */
  storage: Pick<TextStorage, 'getItem' | 'setItem'>
  /** Runs when the service could not show itself. */
  onLost?: (reason: 'stranger' | 'no-answer') => void
}

/**
 * Sends nothing of the user to a stranger at the port of the local service: no token, no password, no memo and no
 * picture. A service that has never shown that it is ours, to any page of this session, is taken at its word: it may not
 * know how.
 */
export function keepTokensFromStrangers(
  fetch: (address: string, options?: RequestInit) => Promise<Response>,
  { storage, onLost = () => undefined }: GuardOptions,
): typeof globalThis.fetch {
  let hasProvenHere = false
  // By origin: what was kept from an earlier run may still lead to its port, such as the leave to upload pictures.
  const proving = new Map<string, Promise<void>>()
  const passes = new Map<string, string>()

  /** A small window may have been open before its user signed in at another. */
  const hasProven = () => hasProvenHere || storage.getItem(SESSION_KEYS.proof) !== null

  function remember(): void {
    hasProvenHere = true
    const { refreshToken, accessToken } = storedTokens(storage)
    // Its user may have signed out meanwhile: nothing is left then, and the next session has a service of its own.
    if (!refreshToken && !accessToken) return
    try {
      if (storage.getItem(SESSION_KEYS.proof) === null) storage.setItem(SESSION_KEYS.proof, '1')
    } catch {
      // The storage is full: this page knows it all the same.
    }
  }

  async function ask(origin: string, query = ''): Promise<string> {
    try {
      const response = await fetch(`${origin}${TOKEN_PROOF_PATH}${query}`, {
        credentials: 'omit',
        cache: 'no-store',
        signal: AbortSignal.timeout(PROOF_TIMEOUT_MS),
      })
      return await response.text()
    } catch (error) {
      onLost('no-answer')
      throw error
    }
  }

  /** `pass` names the token where it is one. */
  async function prove(origin: string, token: string, pass = ''): Promise<void> {
    const digest = digestOfToken(token)
    const challenge = crypto.randomUUID()
    const query = new URLSearchParams({ challenge, question: proofQuestion(digest, challenge), pass })
    const answer = await ask(origin, `?${query}`)
    if (answer === proofAnswer(digest, challenge, origin)) remember()
    else if (hasProven()) {
      onLost('stranger')
      throw new TypeError('Another program answers at the address of the service')
    }
  }

  /** Nobody is signed in, but what they send may be a password. */
  async function proveToVisitor(origin: string): Promise<void> {
    const pass = passes.get(origin)
    if (pass) return prove(origin, pass, nameOfPass(pass))
    const given = await ask(origin)
    if (!PASS.test(given)) return
    passes.set(origin, given)
    hasProvenHere = true
  }

  return async (request, options = {}) => {
    const address = String(request)
    const [origin] = LOCAL_SERVICE.exec(address) ?? []
    // Before each request: whoever waits for the port has it as soon as the service ends, in the middle of a sync too.
    if (origin) {
      // The service remembers the refresh token of a session for longest.
      const { refreshToken, accessToken } = storedTokens(storage)
      const token = refreshToken || tokenIn(new URL(address), options) || accessToken
      if (token) {
        if (!proving.has(origin))
          proving.set(
            origin,
            prove(origin, token).finally(() => proving.delete(origin)),
          )
        await proving.get(origin)
      } else {
        await proveToVisitor(origin).catch((cause: unknown) => {
          throw new ServiceIsGone('The service of this page does not answer', { cause })
        })
      }
    }
    return fetch(address, options)
  }
}
