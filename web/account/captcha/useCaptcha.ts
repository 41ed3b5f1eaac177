import { onUnmounted, shallowReactive } from 'vue'
import { ApiClient, networkManager, newestWins } from '@web/services'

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
      if (!isSilent) captcha.problem = outcome.message
      return
    }
    const { code_key: key, image } = outcome.data
    Object.assign(captcha, { key, image, code: '', problem: '' })
  }

  // Whoever opened the page without a connection goes on when it is there.
  const stop = networkManager.addListener((isOnline) => {
    if (isOnline && captcha.problem && !captcha.image) void getCaptcha()
  })
  onUnmounted(stop)

  return {
    captcha,
    getCaptcha,
    getCaptchaPayload: (): CaptchaPayload => ({
      captcha_code_key: captcha.key,
      captcha_code: captcha.code.trim(),
    }),
  }
}
