import { shallowRef } from 'vue'
import { ApiClient } from '../pageServices'

/** What the service lets a page do, "register" for instance; null until it has answered. */
export function useAppConfig<Config extends object>() {
  const config = shallowRef<Config | null>(null)
  async function fetchConfig(referer = 'default') {
    const outcome = await ApiClient.get<Config>('/app/config', { referer })
    if (outcome.kind === 'done') config.value = outcome.data
    return outcome
  }
  return { config, fetchConfig }
}
