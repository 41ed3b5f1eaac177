import { defineStore } from 'pinia'
import { isRecord } from '@common/checks'
import { ApiClient } from '@web/services'

export const NOT_APPLIED = -1
export const PENDING = 0

/** How far the user's application for related memos has got. */
export const useZivoStore = defineStore('zivo', {
  state: () => ({
    /** The service may know further states. Null when it has not said any. */
    status: NOT_APPLIED as number | null,
  }),
  actions: {
    async getStatus() {
      const outcome = await ApiClient.get('/user_zivo/mine')
      const status = outcome.kind === 'done' && isRecord(outcome.data) ? outcome.data.status : null
      this.status = typeof status === 'number' ? status : null
    },
  },
})
