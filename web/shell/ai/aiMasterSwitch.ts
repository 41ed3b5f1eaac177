import { ApiClient, RequestError } from '@web/services'
import { useRootStore, type UserSetting } from '@web/store'

const AI_MASTER = 1014
const TIMEOUT_MS = 15_000
const FAILED = 'Failed to update AI master switch'

/** Follows the store: a `computed` or a template that asks is drawn anew when the switch changes. */
export function isAiEnabled(): boolean {
  return useRootStore().aiEnabled
}

/** Asks the service. Without an answer, what this device knows stays in force. */
export async function reloadAiEnabled(): Promise<boolean> {
  await useRootStore().loadUserSettings()
  return isAiEnabled()
}

async function saveSwitch(value: string, timeout: number): Promise<UserSetting> {
  const outcome = await ApiClient.post<UserSetting>('/user_setting/', { type: AI_MASTER, value }, { timeout })
  if (outcome.kind === 'done') {
    useRootStore().setUserSetting(outcome.data)
    return outcome.data
  }
  if (outcome.kind === 'refused') throw new RequestError(outcome, outcome.message || FAILED)
  // The request may have arrived all the same.
  await reloadAiEnabled()
  const message = outcome.reason === 'timeout' ? 'AI master switch request timeout' : outcome.message
  throw new RequestError(outcome, message || FAILED)
}

let pending: Promise<UserSetting> | undefined

/** "1" switches AI on, anything else off. While one change is on its way, further calls share its outcome. */
export function setAiMasterSwitch(value: unknown, { timeoutMs = 0 } = {}): Promise<UserSetting> {
  return (pending ??= saveSwitch(String(value) === '1' ? '1' : '0', timeoutMs || TIMEOUT_MS).finally(
    () => (pending = undefined),
  ))
}
