import dayjs from 'dayjs'
import { computed } from 'vue'
import type { User } from '@common/service/answer'
import { ApiClient, authSession } from '@web/services'
import { claimDrafts } from '../accountStorage'
import { pageStorage } from '../pageStorage'
import { keep, type RootState } from './state'

const NEW_USER_DAYS = 15

/** Where the addresses live that Sign in with Apple makes up to hide a user's own. */
const APPLE_RELAY = '@privaterelay.appleid.com'

/** Whole days since the midnight before the account was made: 0 on its first day. */
export const accountAge = (me: User | null, now = Date.now()) =>
  me?.created_at ? dayjs(now).startOf('day').diff(dayjs(me.created_at).startOf('day'), 'day') : null

/** Who is signed in. */
export function accountPart(state: RootState) {
  const age = computed(() => accountAge(state.me))

  /**
   * Lays the given fields over what is known of the user. The token session decides about the token:
   * the record only mirrors it.
   */
  function setMe(changes: Partial<User>) {
    // A late answer must not bring back a user who has signed out.
    if (pageStorage.isSealed) return
    const me = { ...state.me, ...changes } as User
    if (me.language === 'zh-cn') me.language = 'zh'
    const token = authSession.readAuth()?.access_token
    if (token && me.access_token) me.access_token = token
    keep(state, 'me', me)
    if (me.id) claimDrafts(me.id)
  }

  async function getUser() {
    const outcome = await ApiClient.get<User>('/user/me', {}, { silent: 'failures' })
    if (outcome.kind === 'done') setMe(outcome.data)
  }

  return {
    is_internal: computed(() => Boolean(state.me?.internal)),
    is_new_user: computed(() => age.value !== null && age.value >= 0 && age.value < NEW_USER_DAYS),
    isBefore20240301: computed(() => Boolean(state.me?.created_at) && state.me!.created_at < '2024-03-01'),
    isApplePrivateEmail: computed(() => Boolean(state.me?.email?.endsWith(APPLE_RELAY))),

    setMe,
    /** Somebody signs in: what is known of a user before them must not count for them. */
    forgetMe() {
      pageStorage.beginSession()
      keep(state, 'me', null)
    },
    getUser,
  }
}
