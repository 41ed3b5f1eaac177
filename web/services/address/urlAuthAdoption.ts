import type { User } from '@common/service/answer'
import type { ApiClient } from '../api/apiClient'
import { serviceEnvironment } from '../api/addresses'
import type { ApiEnvironment, ClientEnvironment, PageState } from '../environment'
import type { AuthSession } from '../session/authSession'
import { getUrlQuery, removeAuthTokenParams } from './query'
import { isInAppWebview, isPassthroughWebview } from './webviewContext'

const ENVIRONMENTS: Record<string, ApiEnvironment> = {
  prod: 'prod',
  production: 'prod',
  test: 'test',
  pre: 'pre',
  // Both named an environment that has ended.
  test_v2: 'prod',
  testv2: 'prod',
}

/**
 * Lets a page start with a session or an environment that its address hands over. Anybody can write an address, so it
 * never takes the place of a session that is there: only the phone app may do that, when its user has changed. And only
 * the address that the page was loaded with counts, not where the user goes from there.
 */
export interface UrlAuthAdoption {
  /** Answers whether the page now talks to the environment that its address names. */
  adoptUrlApiEnv(): boolean
  /** Answers whether a token was taken over. Tokens don't stay in the address, taken over or not. */
  adoptUrlTokens(): boolean
}

export function createUrlAuthAdoption(
  environment: ClientEnvironment,
  page: PageState,
  authSession: AuthSession,
  ApiClient: ApiClient,
): UrlAuthAdoption {
  const mayReplaceSession = () => isInAppWebview(environment) || !authSession.hasSession()

  function adoptUrlApiEnv(): boolean {
    const name = getUrlQuery(environment.pageAddress()).env?.toLowerCase() ?? ''
    const wanted = ENVIRONMENTS[name]
    if (!wanted || serviceEnvironment(environment.configuration, wanted) !== wanted) return false
    if (page.apiEnvironment() === wanted) return true
    if (!mayReplaceSession()) return false
    page.setApiEnvironment(wanted)
    return true
  }

  function adoptUrlTokens(): boolean {
    const address = environment.pageAddress()
    const { token = '', refresh_token: givenRefreshToken = '' } = getUrlQuery(address)
    // Also where a second one of that name hides it: the address may change, and the page be loaded anew.
    const cleaned = removeAuthTokenParams(address)
    if (cleaned !== address) environment.replacePageAddress(cleaned)
    if (!token && !givenRefreshToken) return false

    const isInApp = isInAppWebview(environment)
    const isRenewedByApp = isPassthroughWebview(environment, givenRefreshToken !== '')
    // In a link that somebody sends, a refresh token would be a trap.
    const refreshToken = isInApp && !isRenewedByApp ? givenRefreshToken : ''
    const wasAdopted = token
      ? adoptAccessToken(token, refreshToken, isRenewedByApp)
      : authSession.updateRefreshToken(refreshToken)
    if (wasAdopted) void authSession.ensureSessionReady()
    return wasAdopted
  }

  function adoptAccessToken(token: string, refreshToken: string, isRenewedByApp: boolean): boolean {
    const apply = () => {
      if (token !== authSession.getAccessToken()) page.forgetUser()
      const auth = { access_token: token, refresh_token: refreshToken }
      authSession.applyAuth(auth, { force: true, replaceRefreshToken: true, ignoreExpiry: isRenewedByApp })
      // A token alone does not say whose it is.
      void readUser()
      return true
    }
    if (token === authSession.getAccessToken()) {
      if (refreshToken && refreshToken !== authSession.getRefreshToken()) return apply()
      const record = authSession.readAuth()
      return isRenewedByApp && (record?.refresh_token || record?.access_expires_at) ? apply() : false
    }
    if (!mayReplaceSession()) return false
    if (authSession.hasSession()) authSession.clearSession('app-token-switch')
    return apply()
  }

  async function readUser(): Promise<void> {
    const outcome = await ApiClient.get<User>('/user/me', {}, { silent: true })
    if (outcome.kind === 'done') page.updateUser(outcome.data)
  }

  return { adoptUrlApiEnv, adoptUrlTokens }
}
