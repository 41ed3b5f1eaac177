/** What the user tells the AI about themselves. Each key press is kept here at once, and sent when they leave. */
import { ApiClient } from '@web/services'
import { pageStorage, useRootStore, UserSettingType, type UserSetting } from '@web/store'
import { PROFILE_DRAFT } from './profileDraft'

let sending = Promise.resolve()

export const readProfile = (): string => pageStorage.get(PROFILE_DRAFT) ?? useRootStore().aboutMe
export const keepProfile = (text: string): void => pageStorage.set(PROFILE_DRAFT, text)

async function send(silent: boolean) {
  const root = useRootStore()
  const value = pageStorage.get(PROFILE_DRAFT)
  if (value === null) return
  const setting = { type: UserSettingType.AI_INFO_TITLE, value }
  const outcome = await ApiClient.post<UserSetting>('/user_setting/', setting, { silent })
  if (outcome.kind !== 'done') return
  root.setUserSetting(outcome.data)
  if (pageStorage.get(PROFILE_DRAFT) === value) pageStorage.remove(PROFILE_DRAFT)
}

/** One after the other, so that an older text never arrives last. What doesn't arrive stays for the next time. */
export const sendProfile = ({ silent = false } = {}): Promise<void> =>
  (sending = sending.then(() => send(silent)))
