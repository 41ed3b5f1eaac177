import { shallowReactive, watch } from 'vue'
import { useI18n } from 'vue-i18n'
import { ApiClient, newestWins } from '@web/services'
import { onBackOnline } from '../form/onBackOnline'
import { logFailure } from '../logFailure'

/** What an image captcha adds to the request that it protects. */
export interface CaptchaPayload {
  /** Names the picture. */
  captcha_code_key: string
  captcha_code: string
}

/** A picture from the service, and what the user reads in it. The service takes each picture once. */
export function useCaptcha(address: () => string) {
  const captcha = shallowReactive({ key: '', image: '', code: '', problem: '' })
  const beginNewest = newestWins()

  /** Fetches another picture. Until one comes the old one stays, and what was typed with it. */
  async function getCaptcha({ isSilent = false } = {}): Promise<void> {
    const isNewest = beginNewest()
    const outcome = await ApiClient.get<{ code_key: string; image: string }>(address(), {}, { silent: true })
    if (!isNewest()) return
    if (outcome.kind !== 'done') {
      logFailure('获取图形验证码失败:', outcome)
      if (!isSilent) captcha.problem = outcome.message
      return
    }
    const { code_key: key, image } = outcome.data
    Object.assign(captcha, { key, image, code: '', problem: '' })
  }

  const askAgain = () => captcha.problem && !captcha.image && getCaptcha()
  onBackOnline(askAgain)
  // Why there is no picture was said in the former language.
  watch(useI18n().locale, askAgain)

  return {
    captcha,
    getCaptcha,
    getCaptchaPayload: (): CaptchaPayload => ({
      captcha_code_key: captcha.key,
      captcha_code: captcha.code.trim(),
    }),
  }
}
