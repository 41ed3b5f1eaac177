import { isRecord, parseJson } from '@common/checks'
import { digestOfToken, proofAnswer, proofQuestion, TOKEN_PROOF_PATH } from '@common/service/tokenProof'

/** For how long the service need not show again that it is ours. */
const TRUST_MS = 1000
/** A stranger may never answer. */
const PROOF_TIMEOUT_MS = 30_000

/** A port of this machine, which any program can take once the service has ended. Elsewhere https tells who answers. */
const LOCAL_SERVICE = /^http:\/\/(?:127\.0\.0\.1|localhost|\[::1\])(?::\d+)?(?=\/)/
/** Videos and attachments go there with a leave for that alone. It is no token of the session, and proves nothing. */
const UPLOADS = /^http:\/\/[^/]+\/(?:objects|support-files)\//

function tokenIn({ headers: sentHeaders, body }: RequestInit): string {
  const headers = new Headers(sentHeaders)
  // The bearer of a signed request is its signature, which no service knows. Its token has a header of its own.
  if (headers.has('appid')) return headers.get('token') ?? ''
  const [, bearer] = /^Bearer (.+)$/.exec(headers.get('authorization') ?? '') ?? []
  if (bearer) return bearer
  const sent = typeof body === 'string' && body.includes('"refresh_token"') ? parseJson(body) : null
  return isRecord(sent) ? String(sent.refresh_token ?? '') : ''
}

/**
 * Sends no token to a stranger at the port of the local service. A service that has never shown that it is ours, since
 * this page was loaded, is taken at its word: it may not know how, or the session has ended.
 */
export function keepTokensFromStrangers(
  fetch: (address: string, options?: RequestInit) => Promise<Response>,
  now = Date.now,
): typeof globalThis.fetch {
  let hasProven = false
  let trustedUntil = -Infinity
  let proving: Promise<void> | null = null

  async function prove(origin: string, token: string): Promise<void> {
    const digest = digestOfToken(token)
    const challenge = crypto.randomUUID()
    const query = new URLSearchParams({ challenge, question: proofQuestion(digest, challenge) })
    const response = await fetch(`${origin}${TOKEN_PROOF_PATH}?${query}`, {
      credentials: 'omit',
      cache: 'no-store',
      signal: AbortSignal.timeout(PROOF_TIMEOUT_MS),
    })
    const isOurs = (await response.text()) === proofAnswer(digest, challenge, origin)
    if (hasProven && !isOurs) throw new TypeError('Another program answers at the address of the service')
    hasProven ||= isOurs
    trustedUntil = now() + TRUST_MS
  }

  return async (request, options = {}) => {
    const address = String(request)
    const [origin] = LOCAL_SERVICE.exec(address) ?? []
    const token = origin && !UPLOADS.test(new URL(address).href) && tokenIn(options)
    if (token && now() >= trustedUntil)
      await (proving ??= prove(origin, token).finally(() => (proving = null)))
    return fetch(address, options)
  }
}
