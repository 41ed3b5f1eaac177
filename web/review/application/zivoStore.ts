import { defineStore } from 'pinia'
import { isRecord } from '@common/checks'
import { ApiClient } from '@web/services'
import { asNumber, storedValue } from '@web/store'

export const NOT_APPLIED = -1
export const PENDING = 0

const storedPopup = storedValue('showZivoPopup', asNumber(0))

/** How far the user's application for related memos has got. */
export const useZivoStore = defineStore('zivo', {
  state: () => ({
    /** The service may know further states. Null when it has not said any. */
    status: NOT_APPLIED as number | null,
    /** Whether a view that tells of the feature has been shown. It is kept until the user signs out. */
    showZivoPopup: storedPopup.read(),
  }),
  actions: {
    /** For a view that opens by itself: it notes here that it did. */
    setShowZivoPopup(flag: number) {
      this.showZivoPopup = flag
      storedPopup.write(flag)
    },
    async getStatus() {
      const outcome = await ApiClient.get('/user_zivo/mine')
      const status = outcome.kind === 'done' && isRecord(outcome.data) ? outcome.data.status : null
      this.status = typeof status === 'number' ? status : null
    },
  },
})
