import { asText, storedValue } from '@web/store'

/** The full path that a signed-out visitor wanted; the sign-in page goes there afterwards. */
export const redirectAfterLogin = storedValue('redirect_path_after_login', asText())
