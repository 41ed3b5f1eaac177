/**
 * Which WeChat account is bound, by its name. Views that only ask whether one is bound take `thirdParty.ts`; this is for
 * one that names it, or shows its code without waiting for the scan.
 */
import { defineStore } from 'pinia'
import { ApiClient, newestWins } from '@web/services'

interface WechatInfo {
  wechat_open_id: string
  wechat_nickname: string
  bind_qrcode_url: string
}

const beginning = () => ({
  wechat_open_id: null as string | null,
  wechat_nickname: null as string | null,
  wechat_bind_qrcode_url: null as string | null,
  wechat_info_loading: false,
})

const beginLoading = newestWins()

export const useWechatInfoStore = defineStore('wechatInfo', {
  state: beginning,
  actions: {
    async loadWechatInfo() {
      const isNewest = beginLoading()
      this.$patch({ ...beginning(), wechat_info_loading: true })
      const outcome = await ApiClient.get<WechatInfo>('/wechat/info')
      if (!isNewest()) return
      this.wechat_info_loading = false
      if (outcome.kind !== 'done') return
      const { wechat_open_id, wechat_nickname, bind_qrcode_url } = outcome.data
      this.$patch({ wechat_open_id, wechat_nickname, wechat_bind_qrcode_url: bind_qrcode_url })
    },
    async unbindWechat() {
      const outcome = await ApiClient.post('/wechat/unbind')
      if (outcome.kind === 'done') this.$patch({ wechat_open_id: null, wechat_nickname: null })
    },
  },
})
