/*
 * Keeps the account's WeChat binding in the root state: loading fills it from the service, and
 * unbinding empties the identity once the service has agreed.
 */
import { ApiClient } from '@web/services'
import type { RootState } from './state'

interface WechatInfo {
  wechat_open_id: string | null
  wechat_nickname: string | null
  bind_qrcode_url: string | null
}

/** The WeChat identity that is bound to the account. */
export function wechatPart(state: RootState) {
  const show = ({ wechat_open_id, wechat_nickname, bind_qrcode_url }: Partial<WechatInfo>) => {
    state.wechat_open_id = wechat_open_id ?? null
    state.wechat_nickname = wechat_nickname ?? null
    state.wechat_bind_qrcode_url = bind_qrcode_url ?? null
  }

  return {
    async loadWechatInfo() {
      state.wechat_info_loading = true
      // Empties the three fields before the request, so a failed one leaves null and not an
      // outdated identity.
      show({})
      const outcome = await ApiClient.get<WechatInfo>('/wechat/info')
      state.wechat_info_loading = false
      if (outcome.kind === 'done') show(outcome.data)
    },
    async unbindWechat() {
      const outcome = await ApiClient.post('/wechat/unbind')
      if (outcome.kind !== 'done') return
      // The bind_qrcode_url that was loaded stays.
      state.wechat_open_id = null
      state.wechat_nickname = null
    },
  }
}
