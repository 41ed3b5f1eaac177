import { computed } from 'vue'
import { useAppConfig } from '@web/services'
import { onBackOnline } from './onBackOnline'

/** What the service asks of a form that proves an address. Until it has told, nothing. */
export function useCodeRules(form: 'register' | 'password') {
  const { config, fetchConfig } = useAppConfig<{
    register_send_code?: unknown
    sms_captcha_enable?: unknown
  }>()
  /** A form without its rules would be refused for a field that it doesn't show. */
  const learnRules = async () => void (config.value || (await fetchConfig(form, { silent: true })))
  void fetchConfig(form)
  onBackOnline(learnRules)

  return {
    needsCode: computed(() => Boolean(config.value?.register_send_code)),
    needsCaptcha: computed(() => Boolean(config.value?.sms_captcha_enable)),
    learnRules,
  }
}
