import { captchaEndpoints } from './accounts/captcha'
import { profileEndpoints } from './accounts/profile'
import { settingEndpoints } from './accounts/settings'
import { signInEndpoints } from './accounts/signIn'
import { tokenEndpoints } from './accounts/tokens'
import { configurationEndpoints } from './configuration'
import { downloadEndpoints } from './files/download'
import { uploadEndpoints } from './files/upload'
import type { Endpoints } from './http/routes'
import { pullEndpoints } from './memos/pulls'
import { versionEndpoints } from './memos/versions'
import { memoEndpoints } from './memos/writes'
import { tagEndpoints } from './tags/tags'
import { tagTreeEndpoints } from './tags/tagTree'

/** Every subject that the service answers for. A new one is a file of its own and a line here. */
export const endpoints: readonly Endpoints[] = [
  captchaEndpoints,
  configurationEndpoints,
  downloadEndpoints,
  memoEndpoints,
  profileEndpoints,
  pullEndpoints,
  settingEndpoints,
  signInEndpoints,
  tagEndpoints,
  tagTreeEndpoints,
  tokenEndpoints,
  uploadEndpoints,
  versionEndpoints,
]
