import { defineStore } from 'pinia'
import { legacyTrack } from '@web/services/analytics/trackFeature'
import { asNumber, storedValue } from '@web/store'

const ASKED_AT_MEMO = 9

/** The device's: another account is not asked again. */
const writeMemeCount = storedValue('writeMemeCount', asNumber(0))

/** The build for the store of macOS asks for a rating, once. */
export const useMasFeedbackPopupStore = defineStore('masFeedbackPopup', {
  state: () => ({ showFeedbackPopup: false }),
  actions: {
    incrementWriteMemeCount() {
      const count = Math.floor(writeMemeCount.read()) + 1
      writeMemeCount.write(count)
      if (count === ASKED_AT_MEMO) this.setShowFeedbackPopup(true)
    },
    setShowFeedbackPopup(isShown: boolean) {
      this.showFeedbackPopup = isShown
      legacyTrack('评分引导', isShown ? '展示' : '关闭')
    },
  },
})
