import { defineStore } from 'pinia'
import type { MemoRecord } from '@web/data'

/** How long a closing window still shows its memo, in milliseconds. */
const CLOSING_TIME = 300

/** The window with the earlier versions of a memo. */
export const useHistoryStore = defineStore('history', {
  state: () => ({ show: false, memo: null as MemoRecord | null }),
  getters: {
    showModal: (state) => state.show,
    currentMemo: (state) => state.memo,
  },
  actions: {
    setShowModal({ show, memo }: { show: boolean; memo?: MemoRecord }) {
      if (show && memo) this.memo = memo
      this.show = show
      if (show) return
      setTimeout(() => {
        if (!this.show) this.memo = null
      }, CLOSING_TIME)
    },
  },
})
