import type { User } from '@common/service/answer'
import type { ApiClient } from '../api/apiClient'
import type { ApiEnvironment, ClientEnvironment, PageState } from '../environment'
import type { AuthSession } from '../session/authSession'
import { mergeQuery, removeAuthTokenParams, type RouteQuery } from './query'
import { hasWebviewContext, isPassthroughWebview } from './webviewContext'

const ENVIRONMENTS: Record<string, ApiEnvironment> = {
  prod: 'prod',
  production: 'prod',
  test: 'test',
  pre: 'pre',
  // Both named an environment that has ended.
  test_v2: 'prod',
  testv2: 'prod',
}

/** Lets a page start with a session or an environment that its address hands over. */
export interface UrlAuthAdoption {
  /** Answers whether the query, laid over the page's address, names an environment. */
  adoptApiEnv(route?: RouteQuery): boolean
  /** Answers whether a token was taken over. Tokens don't stay in the address, taken over or not. */
  adoptTokens(route?: RouteQuery): boolean
}

export function createUrlAuthAdoption(
  environment: ClientEnvironment,
  page: PageState,
  authSession: AuthSession,
  ApiClient: ApiClient,
): UrlAuthAdoption {
  function adoptApiEnv(route: RouteQuery = {}): boolean {
    const name = mergeQuery(environment.pageAddress(), route).env?.toLowerCase() ?? ''
    const wanted = ENVIRONMENTS[name]
    if (!wanted) return false
    if (page.apiEnvironment() !== wanted) page.setApiEnvironment(wanted)
    return true
  }

  function adoptTokens(route: RouteQuery = {}): boolean {
    const address = environment.pageAddress()
    const query = mergeQuery(address, route)
    const { token = '', refresh_token: givenRefreshToken = '' } = query
    if (!token && !givenRefreshToken) return false
    const cleaned = removeAuthTokenParams(address)
    if (cleaned !== address) environment.replacePageAddress(cleaned)

    const isInApp = hasWebviewContext(query)
    const isRenewedByApp = isPassthroughWebview(environment, givenRefreshToken !== '', query)
    // Only the phone app may hand over a refresh token: in a link that somebody sends, it would be a trap.
    const refreshToken = isInApp && !isRenewedByApp ? givenRefreshToken : ''
    const wasAdopted = token
      ? adoptAccessToken(token, refreshToken, { isInApp, isRenewedByApp })
      : authSession.updateRefreshToken(refreshToken)
    if (wasAdopted) void authSession.ensureSessionReady()
    return wasAdopted
  }

  function adoptAccessToken(
    token: string,
    refreshToken: string,
    { isInApp, isRenewedByApp }: { isInApp: boolean; isRenewedByApp: boolean },
  ): boolean {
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
    if (!authSession.hasSession()) return apply()
    // A link must not replace who is signed in; the phone app may, when its user changed.
    if (!isInApp) return false
    authSession.clearSession('app-token-switch')
    return apply()
  }

  async function readUser(): Promise<void> {
    const outcome = await ApiClient.get<User>('/user/me', {}, { silent: true })
    if (outcome.kind === 'done') page.updateUser(outcome.data)
  }

  return { adoptApiEnv, adoptTokens }
}
