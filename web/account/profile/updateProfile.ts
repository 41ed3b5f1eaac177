import type { User } from '@common/service/answer'
import { ApiClient, type Outcome } from '@web/services'
import { useRootStore } from '@web/store'

/** The user's record changes here once the service has the change. */
export async function updateProfile(changes: Partial<Pick<User, 'name' | 'language'>>): Promise<Outcome> {
  const root = useRootStore()
  const { name, language } = root.me ?? {}
  const outcome = await ApiClient.post<User>('/user/update_profile', { name, language, ...changes })
  if (outcome.kind === 'done') root.setMe(outcome.data)
  return outcome
}
