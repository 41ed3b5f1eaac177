/*
 * Stores, renews and ends the session's tokens, and tells this window's listeners of each change.
 * New tokens pass through applyAuth, which builds a record, and persistAuth, which checks and
 * writes it. A renewal runs from refresh through renew, where it takes the lock, to askForRenewal,
 * which applies the answer, begins a wait or ends the session. Callers use ensureFreshAccessToken
 * before a request and recoverRejectedRequest after a rejection. Memory holds just the work under
 * way, the listeners and what close must end; bootstrap has to run before changes in other windows
 * are heard.
 */
import { ServiceCode } from '@common/service/answer'
import type { ClientEnvironment, PageState } from '../environment'
import { isInAppWebview, isPassthroughWebview } from '../address/webviewContext'
import { endOrTimeout, repeat } from '../timers'
import { AuthError } from './authError'
import { buildAuthRecord, isExpiring, isStale, type AuthRecord } from './authRecord'
import type { ApplyOptions, ApplyResult, AuthSession } from './authSession'
import { SESSION_KEYS, createAuthStorage, isLegacyToken } from './authStorage'
import { createBackoff } from './backoff'
import { createLegacyExchange } from './legacyExchange'
import { createRefreshLock } from './refreshLock'
import { createTokenRequests, tokensOf } from './tokenRequests'

/** Seconds that a token must have left to be sent. */
const LEAST_LEFT = 30
/** Each page looks every minute, and renews what would end before it looks twice again. */
const CHECK_INTERVAL = 60_000
/**
 * In seconds, unlike the interval. A token with 130 left at one look is passed over, and renewed
 * at the next with about 70 left.
 */
const RENEW_AHEAD = 120

/**
 * The session's tokens. They stand in the storage that all windows share, and nowhere else, so every window
 * always uses the newest.
 *
 * - One window at a time renews: it holds a lock, and first looks whether another has just done it.
 * - A failed renewal keeps every window from asking again for a while.
 * - Each sign-out, in whichever window, starts a new generation. An answer to something that was asked in an
 *   older one is dropped: nothing that arrives late signs a user in again.
 */
export function createAuthSession(environment: ClientEnvironment, page: PageState): AuthSession {
  const { clock, storage, window } = environment
  const stored = createAuthStorage(environment, page)
  const lock = createRefreshLock(environment, stored)
  const backoff = createBackoff(environment, stored)
  const ask = createTokenRequests(environment, page)
  const listeners = new Set<() => void>()
  const endings: (() => void)[] = []
  // Calls within this window share this promise; the lock settles matters between windows.
  let refreshUnderWay: Promise<string> | null = null
  let exchangeUnderWay: Promise<void> | null = null

  const { readAuth, getAccessToken } = stored
  const getGeneration = () => stored.getGeneration()
  const getRefreshToken = () => readAuth()?.refresh_token ?? ''
  const hasSession = () => getAccessToken() !== '' || getRefreshToken() !== ''
  /** The phone app renews the token of the pages that it shows, unless it is new enough to let them. */
  const isRenewedByApp = () => isPassthroughWebview(environment, getRefreshToken() !== '')
  const isAccessExpiring = (seconds = LEAST_LEFT) =>
    !isRenewedByApp() && isExpiring(readAuth(), seconds, clock.now())

  function authLog(event: string, data: object = {}): void {
    if (storage.getItem('kovra_auth_debug') === '1') environment.log.info('[auth]', event, data)
  }

  // An empty token is not mirrored, so the user record may keep the last one after a sign-out.
  function mirrorAccessToken(): void {
    const token = getAccessToken()
    if (token && page.user()?.access_token !== token) page.updateUser({ access_token: token })
  }

  // Mirrors first, so listeners find the user record up to date. A listener that throws doesn't
  // keep the others from running.
  function changed(): void {
    mirrorAccessToken()
    for (const listener of listeners)
      try {
        listener()
      } catch (error) {
        environment.log.error('[auth] listener failed', error)
      }
  }

  // The generation is checked first, and force does not skip it: force overrides staleness, never
  // a sign-out.
  function persistAuth(record: AuthRecord, { expectedGen, force }: ApplyOptions): ApplyResult {
    if (expectedGen !== undefined && expectedGen !== getGeneration()) {
      authLog('apply-rejected', { reason: 'generation' })
      return 'session-changed'
    }
    if (!force && isStale(record, readAuth())) {
      authLog('apply-rejected', { reason: 'stale' })
      return 'stale'
    }
    stored.writeAuth(record)
    changed()
    return 'accepted'
  }

  const applyAuth: AuthSession['applyAuth'] = (auth, options = {}) => {
    const moment = { now: clock.now(), environment: page.apiEnvironment() }
    const record = buildAuthRecord(auth, readAuth(), options, moment)
    if (!record) return 'invalid'
    const result = persistAuth(record, options)
    if (result === 'accepted') {
      // Accepted tokens end a pending exchange and lift the wait after a failed renewal. Refused
      // ones leave both as they were.
      stored.remove(SESSION_KEYS.exchange)
      stored.remove(SESSION_KEYS.backoff)
    }
    return result
  }

  // Sends the current access token through applyAuth again, so a known expiry is kept and the
  // record isn't stale. Without a known expiry the token gets the default 1800 seconds.
  function updateRefreshToken(refreshToken: string): boolean {
    const accessToken = getAccessToken()
    if (!refreshToken || !accessToken) return false
    const auth = { access_token: accessToken, refresh_token: refreshToken }
    return applyAuth(auth, { replaceRefreshToken: true, expectedGen: getGeneration() }) === 'accepted'
  }

  function clearSession(reason: string): void {
    // clear reads the generation through `this`, so it must be called on `stored` and not be taken
    // out of it. Forgetting the work under way lets the next session start its own.
    stored.clear()
    refreshUnderWay = null
    exchangeUnderWay = null
    authLog('clear', { reason })
    changed()
  }

  // For an end that the user didn't ask for: unlike clearSession, it also tells the page.
  function expireSession(reason: string): void {
    clearSession(reason)
    page.endSession(reason)
  }

  // A call that joins a renewal under way gets that one's result; its own reason and generation
  // are not used.
  function refresh(reason = 'manual', expectedGen = getGeneration()): Promise<string> {
    if (refreshUnderWay) return refreshUnderWay
    const flight = renew(reason, expectedGen).finally(() => {
      // clearSession may have dropped this renewal and a newer one taken its place, which must not
      // be erased here.
      if (refreshUnderWay === flight) refreshUnderWay = null
    })
    refreshUnderWay = flight
    return flight
  }

  async function renew(reason: string, generation: number): Promise<string> {
    // Read before the wait for the lock. If access 1 has become access 2 by the time the lock is
    // held, another window has renewed, and its token is returned without a request.
    const oldToken = getAccessToken()
    if (isRenewedByApp()) return oldToken
    if (!getRefreshToken()) throw new AuthError('no refresh token')
    if (!oldToken) throw new AuthError('no access token')
    checkBackoff()
    return lock.withRefreshLock(async () => {
      // The wait for the lock can be long enough for a sign-out.
      if (getGeneration() !== generation) throw new AuthError('session changed')
      const current = getAccessToken()
      if (current && current !== oldToken) return current
      // The window that held the lock until now may have failed.
      checkBackoff()
      return askForRenewal(reason, generation, oldToken)
    })
  }

  function checkBackoff(): void {
    const left = backoff.left()
    if (left === 0) return
    authLog('refresh-backoff', { left })
    // The kind "network" tells callers to keep the session, just as when the service can't be
    // reached.
    throw new AuthError('Network Error', 'network')
  }

  async function askForRenewal(reason: string, generation: number, oldToken: string): Promise<string> {
    const refreshToken = getRefreshToken()
    const answer = await ask('/auth/refresh', { refresh_token: refreshToken })
    // Must be read after the answer has come, since a sign-out in any window may have happened
    // meanwhile.
    const isSameSession = getGeneration() === generation
    const tokens = tokensOf(answer)
    if (tokens) {
      if (!isSameSession) throw new AuthError('session changed')
      // Nothing newer can be stored while this window renews the stored token, whatever the expiries say.
      applyAuth(tokens, { expectedGen: generation, force: getAccessToken() === oldToken })
      authLog('refresh-ok', { reason })
      return getAccessToken()
    }
    if (answer.kind === 'answer' && answer.code === ServiceCode.tokenRejected) {
      // The refusal concerns the refresh token that was sent. If another is stored by now, the
      // session may still be good and is not ended.
      if (!isSameSession || getRefreshToken() !== refreshToken) {
        authLog('refresh-late-error-ignored')
        throw new AuthError('stale refresh response', 'stale')
      }
      expireSession('refresh-10')
      throw new AuthError('session expired')
    }
    // Seconds become milliseconds: 30 gives 30,000. Without a value the wait is 5000, and a 0 is
    // raised to the shortest, 1000. After a sign-out no wait begins, so the next session isn't
    // held back.
    const retryAfter = answer.kind === 'failure' && answer.status === 429 ? answer.retryAfter : undefined
    if (isSameSession) backoff.begin(retryAfter && retryAfter * 1000)
    authLog('refresh-network-error', { reason })
    throw new AuthError('Network Error', 'network')
  }

  const exchange = createLegacyExchange(environment, {
    stored,
    lock,
    ask,
    applyAuth,
    expireSession,
    authLog,
  })

  // Only a token of the older form without a refresh token, outside the app's webview, needs an
  // exchange. With no token at all this resolves at once.
  function ensureSessionReady(): Promise<void> {
    if (exchangeUnderWay) return exchangeUnderWay
    if (!isLegacyToken(getAccessToken()) || getRefreshToken() || isInAppWebview(environment))
      return Promise.resolve()
    const flight = exchange().finally(() => {
      if (exchangeUnderWay === flight) exchangeUnderWay = null
    })
    exchangeUnderWay = flight
    return flight
  }

  const waitForAuthReady = (timeout = 30_000) => endOrTimeout(clock, ensureSessionReady(), timeout)

  // Gives the stored token even when the renewal failed or is still running. A renewal that
  // outlasts the wait goes on, and a later call finds its token.
  async function ensureFreshAccessToken(longestWait = 2000): Promise<string> {
    if (getRefreshToken() && isAccessExpiring()) await endOrTimeout(clock, refresh('expiring'), longestWait)
    return getAccessToken()
  }

  async function recoverRejectedRequest(rejectedToken: string): Promise<string | null> {
    const generation = getGeneration()
    const current = getAccessToken()
    if (!current) return null
    // The token was replaced after the request had left, so the request can go again without a
    // renewal.
    if (rejectedToken && current !== rejectedToken) return current
    if (isRenewedByApp()) return null

    // Refuses the rejected token itself, which would only be rejected again, and a token from
    // after a sign-out.
    const newToken = (token: string) =>
      token && token !== rejectedToken && getGeneration() === generation ? token : null
    if (isLegacyToken(current) && !isInAppWebview(environment)) {
      await waitForAuthReady()
      return newToken(getAccessToken())
    }
    if (!getRefreshToken()) {
      expireSession('no-refresh-token')
      return null
    }
    try {
      return newToken(await refresh('api', generation))
    } catch (error) {
      // A broken connection is passed on, so the caller can tell it from a refusal. Other failures
      // mean that no token is to be had.
      if (error instanceof AuthError && error.kind === 'network') throw error
      return null
    }
  }

  // Reads the refresh token from the storage, so it must be called before clearSession. The stored
  // session stays as it is.
  async function logoutRemote(): Promise<void> {
    const refreshToken = getRefreshToken()
    if (!refreshToken) return
    const answer = await ask('/auth/logout', { refresh_token: refreshToken }, { timeout: 5000 })
    if (answer.kind === 'failure') authLog('logout-failed')
  }

  function bootstrap(): Promise<void> {
    // Each call adds its listeners and timer to the list, so call it once until close has run.
    endings.push(
      stored.onOtherWindowChange(changed),
      window.listen('focus', mirrorAccessToken),
      window.listen('visible', mirrorAccessToken),
      repeat(clock, CHECK_INTERVAL, () => {
        // Nobody awaits this renewal, so its rejection is swallowed here; a later look tries again
        // if the token still needs it.
        if (getRefreshToken() && isAccessExpiring(RENEW_AHEAD)) refresh('proactive').catch(() => {})
      }),
    )
    return ensureSessionReady()
  }

  return {
    bootstrap,
    readAuth,
    getAccessToken,
    getRefreshToken,
    getSessionId: () => readAuth()?.session_id ?? '',
    getGeneration,
    hasSession,
    isAccessExpiring,
    applyAuth,
    updateRefreshToken,
    ensureFreshAccessToken,
    refresh,
    ensureSessionReady,
    waitForAuthReady,
    recoverRejectedRequest,
    logoutRemote,
    clearSession,
    subscribe: (listener) => {
      // A function that is subscribed twice is held once, and the first ending removes it.
      listeners.add(listener)
      return () => listeners.delete(listener)
    },
    // Null for a token of the older form too, since that one has no record.
    getWidgetSession: () => {
      const record = readAuth()
      return (
        record && {
          accessToken: record.access_token,
          accessExpiresAt: record.access_expires_at,
          refreshToken: record.refresh_token,
          refreshExpiresAt: record.refresh_expires_at,
        }
      )
    },
    // Empties the list while ending, so a second call does nothing.
    close: () => endings.splice(0).forEach((end) => end()),
  }
}
