import type { User } from '@common/service/answer'
import { ApiClient, authSession } from '@web/services'
import { forgetEndedSession } from '@web/shell/endedSession'
import { useRootStore } from '@web/store'
import { usePendingIdentityStore } from '../identities/pendingIdentity'
import type { SignInData } from './signInAnswer'

/**
 * Makes what the service gave the session of all windows, and learns whose it is. The local database finds out
 * by itself that its owner has changed. False when nobody is signed in afterwards.
 */
export async function enter(data: SignInData): Promise<boolean> {
  const root = useRootStore()
  root.forgetMe()
  // The service has bound it by now, if it came along.
  usePendingIdentityStore().$reset()
  if (!data.auth?.access_token) {
    root.setMe(data)
    return authSession.hasSession()
  }
  // Whoever signs in takes the place of a session that was left behind, even of one that would last longer.
  const applied = authSession.applyAuth(data.auth, { force: true, replaceRefreshToken: true })
  if (applied !== 'accepted') return false
  const profile = await ApiClient.callPromise<User>('GET', '/user/me')
  if (profile.kind !== 'done') {
    // The page says that signing in failed: a reload must not find it signed in all the same.
    void authSession.logoutRemote()
    authSession.clearSession('profile-not-loaded')
    return false
  }
  root.setMe(profile.data)
  forgetEndedSession()
  return true
}
