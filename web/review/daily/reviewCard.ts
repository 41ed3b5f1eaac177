/**
 * What the offer of the daily review on the home page has to remember: a part of the review's store. `reviewOffer.ts`
 * shows it. The two tips are for a view that stays: it says that the set is another one now, or suggests WeChat.
 */
import { reactive, toRefs } from 'vue'
import { asFlag, asText, storedValue, useAppStore } from '@web/store'

const stored = {
  /** The offer has been shown, and the set not read since. */
  daily_review_reminder: storedValue('daily_review_reminder', asFlag(false)),
  /** The day on which the home page last had its say. */
  lastRefreshTime: storedValue('lastRefreshDate', asText()),
  /** Reminders by WeChat are still to be suggested. */
  showBindWeixinTips: storedValue('showBindWeixinTips', asFlag(true)),
}

const beginning = () => ({
  showDailyReviewCard: false,
  /** The service has another set than is shown. */
  showRefreshTips: false,
  daily_review_reminder: stored.daily_review_reminder.read(),
  lastRefreshTime: stored.lastRefreshTime.read(),
  showBindWeixinTips: stored.showBindWeixinTips.read(),
})

export function reviewCardPart(shownSlugs: () => readonly string[]) {
  const state = reactive(beginning())

  function setDailyReviewReminder(isOn: boolean) {
    state.daily_review_reminder = isOn
    stored.daily_review_reminder.write(isOn)
  }

  return {
    ...toRefs(state),
    /** The user wants the review on the home page. */
    enableHomepageNotification: () => useAppStore().dailyReviewSettings.home_notify === 1,
    setDailyReviewReminder,
    setShowDailyReviewCard(isShown: boolean) {
      state.showDailyReviewCard = isShown
      setDailyReviewReminder(isShown)
    },
    setRefreshTips: (isShown: boolean) => void (state.showRefreshTips = isShown),
    updateLastRefreshTime(time: string | null) {
      state.lastRefreshTime = time
      stored.lastRefreshTime.write(time)
      setDailyReviewReminder(false)
    },
    setShowBindWeixinTips(isShown: boolean) {
      state.showBindWeixinTips = isShown
      stored.showBindWeixinTips.write(isShown)
    },
    /** Whether the service's set is another one than is shown. What shows it then offers to refresh. */
    checkDailyReviewList(slugs: readonly string[]): boolean {
      const shown = shownSlugs()
      if (shown.length === 0) state.showRefreshTips = false
      const differs =
        shown.length === 0 || shown.length !== slugs.length || shown.some((slug, at) => slug !== slugs[at])
      if (differs && shown.length > 0 && state.showDailyReviewCard) state.showRefreshTips = true
      return differs
    },
    resetCard: () => void Object.assign(state, beginning()),
  }
}
