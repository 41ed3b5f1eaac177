import serviceTexts from '@common/texts/service'
import { refuse } from '../http/answers'
import type { Call, Endpoints } from '../http/routes'

/** WeChat reaches the cloud service only: here no account is bound, and none can be. */
const unavailable = ({ language }: Call) => refuse(serviceTexts.texts.weChat.unavailable[language])

export const weChatEndpoints: Endpoints = {
  account: {
    'GET /api/v1/wechat/info': () => ({ wechat_open_id: '', wechat_nickname: '', bind_qrcode_url: '' }),
    'POST /api/v1/wechat/unbind': () => null,
    'GET /api/v1/wechat_account': () => null,
    'DELETE /api/v1/wechat_account': () => null,
    'POST /api/v1/wechat_account/generate_oa_bind_qrcode': unavailable,
  },
  visitor: {
    'POST /api/v2/wechat_account/generate_oa_login_qrcode': unavailable,
  },
}
