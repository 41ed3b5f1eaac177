import dayjs from 'dayjs'
import { computed } from 'vue'
import type { User } from '@common/service/answer'
import { ApiClient, authSession, environment, type Outcome } from '@web/services'
import { claimDrafts } from '../accountStorage'
import { pageStorage } from '../pageStorage'
import { trackChoices } from './choices'
import { keep, type RootState } from './state'

const NEW_USER_DAYS = 15

/** Where the addresses live that Sign in with Apple makes up to hide a user's own. */
const APPLE_RELAY = '@privaterelay.appleid.com'

const PROFILE_FIELDS = ['name', 'language'] as const
type ProfileField = (typeof PROFILE_FIELDS)[number]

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

  const choices = trackChoices<ProfileField>()

  async function getUser() {
    const isOutdated = choices.read()
    const outcome = await ApiClient.get<User>('/user/me', {}, { silent: 'failures' })
    if (outcome.kind !== 'done') return
    const me: Partial<User> = { ...outcome.data }
    for (const field of PROFILE_FIELDS) if (isOutdated(field)) delete me[field]
    setMe(me)
  }

  let lastChange: Promise<unknown> = Promise.resolve()

  /** The user's record changes here once the service has the change. */
  async function updateProfile(changes: Partial<Pick<User, ProfileField>>): Promise<Outcome> {
    const saved = PROFILE_FIELDS.filter((field) => field in changes).map((field) => ({
      field,
      isNewest: choices.save(field),
    }))
    // One after another: the service keeps what it hears last.
    const sent = lastChange.then(() => ApiClient.post<User>('/user/update_profile', changes))
    lastChange = sent
    const outcome = await sent
    const newest = saved.filter(({ isNewest }) => isNewest())
    if (outcome.kind === 'done')
      setMe(Object.fromEntries(newest.map(({ field }) => [field, outcome.data[field] ?? changes[field]])))
    // The choice before this one may have been saved, and was not shown any more.
    else if (newest.length > 0) await getUser()
    return outcome
  }

  return {
    /** Sees the makers' tools. */
    is_internal: computed(
      () =>
        Boolean(state.me?.internal) ||
        !!environment.configuration.internalUsers?.includes(String(state.me?.id)),
    ),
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
    updateProfile,
  }
}
