import { shallowRef } from 'vue'
import type { RequestOptions } from '../api/apiClient'
import { ApiClient } from '../pageServices'

/** What the service lets a page do, "register" for instance; null until it has answered. */
export function useAppConfig<Config extends object>() {
  const config = shallowRef<Config | null>(null)
  async function fetchConfig(referer = 'default', options?: RequestOptions) {
    const outcome = await ApiClient.get<Config>('/app/config', { referer }, options)
    if (outcome.kind === 'done') config.value = outcome.data
    return outcome
  }
  return { config, fetchConfig }
}
