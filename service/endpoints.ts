import { captchaEndpoints } from './accounts/captcha'
import { deviceEndpoints } from './accounts/devices'
import { newDeviceEndpoints } from './accounts/newDevice'
import { passwordResetEndpoints } from './accounts/passwordReset'
import { profileEndpoints } from './accounts/profile'
import { profileChangeEndpoints } from './accounts/profileChanges'
import { registrationEndpoints } from './accounts/registration'
import { settingEndpoints } from './accounts/settings'
import { signInEndpoints } from './accounts/signIn'
import { tokenEndpoints } from './accounts/tokens'
import { weChatEndpoints } from './accounts/weChat'
import { emojiEndpoints } from './catalogue/emojis'
import { configurationEndpoints } from './configuration'
import { downloadEndpoints } from './files/download'
import { uploadEndpoints } from './files/upload'
import { videoUploadEndpoints } from './files/videoUploads'
import type { Endpoints } from './http/routes'
import { basketEndpoints } from './memos/basket'
import { pullEndpoints } from './memos/pulls'
import { relatedMemoEndpoints } from './memos/related'
import { reviewEndpoints } from './memos/review'
import { versionEndpoints } from './memos/versions'
import { memoEndpoints } from './memos/writes'
import { noticeEndpoints } from './notices'
import { reachabilityEndpoints } from './reachability'
import { tagEndpoints } from './tags/tags'
import { tagTreeEndpoints } from './tags/tagTree'
import { termsEndpoints } from './terms'

/** Every subject that the service answers for. A new one is a file of its own and a line here. */
export const endpoints: readonly Endpoints[] = [
  basketEndpoints,
  captchaEndpoints,
  configurationEndpoints,
  deviceEndpoints,
  downloadEndpoints,
  emojiEndpoints,
  memoEndpoints,
  newDeviceEndpoints,
  noticeEndpoints,
  passwordResetEndpoints,
  profileChangeEndpoints,
  profileEndpoints,
  pullEndpoints,
  reachabilityEndpoints,
  registrationEndpoints,
  relatedMemoEndpoints,
  reviewEndpoints,
  settingEndpoints,
  signInEndpoints,
  tagEndpoints,
  tagTreeEndpoints,
  termsEndpoints,
  tokenEndpoints,
  uploadEndpoints,
  versionEndpoints,
  videoUploadEndpoints,
  weChatEndpoints,
]
