import { asText, storedValue } from '@web/store'
import { pageRouter } from './pageRouter'

/** The full path that a signed-out visitor wanted; the sign-in page goes there afterwards. */
export const redirectAfterLogin = storedValue('redirect_path_after_login', asText())

/** Takes who has just signed in to where they wanted to go, or home. */
export async function goOnAfterLogin(): Promise<void> {
  const wanted = redirectAfterLogin.read()
  redirectAfterLogin.remove()
  await pageRouter().replace(wanted ?? { name: 'mine' })
}
