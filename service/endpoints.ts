import { captchaEndpoints } from './accounts/captcha'
import { profileEndpoints } from './accounts/profile'
import { settingEndpoints } from './accounts/settings'
import { signInEndpoints } from './accounts/signIn'
import { tokenEndpoints } from './accounts/tokens'
import { configurationEndpoints } from './configuration'
import type { Endpoints } from './http/routes'

/** Every subject that the service answers for. A new one is a file of its own and a line here. */
export const endpoints: readonly Endpoints[] = [
  captchaEndpoints,
  configurationEndpoints,
  profileEndpoints,
  settingEndpoints,
  signInEndpoints,
  tokenEndpoints,
]
