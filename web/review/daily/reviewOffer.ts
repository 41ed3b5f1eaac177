/**
 * Draws nothing: once a day it offers the review on the home page, where the user has not begun it elsewhere. Who has
 * never looked at one on this device is not asked, and the review's settings turn it off.
 */
import dayjs from 'dayjs'
import { defineComponent } from 'vue'
import { isAnySurfaceOpen, snackbarService } from '@web/kit'
import { ApiClient, environment, useListener } from '@web/services'
import { translate } from '@web/shell/i18n'
import { openSheet } from '@web/shell/sheets'
import { useReviewRuleStore } from '../rule/reviewRule'
import { useDailyReviewStore } from './dailyReview'

const OFFER_MS = 10_000

export default defineComponent(() => {
  const review = useDailyReviewStore()
  let isAsking = false

  /** How many memos wait for today; 0 when the user has begun or wants no offer, null when the service doesn't say. */
  async function countWaiting(): Promise<number | null> {
    if (!(await useReviewRuleStore().getReviewSetting())) return null
    if (!review.enableHomepageNotification()) return 0
    const position = await review.getProgress()
    if (position !== 0) return position && 0
    const set = await ApiClient.get('/memo/notify_of_today/', {}, { silent: true })
    return set.kind === 'done' && Array.isArray(set.data) ? set.data.length : null
  }

  async function offer() {
    const today = dayjs(environment.clock.now()).format('YYYY-MM-DD')
    const isDue = review.lastRefreshTime !== today && review.hasReviewedHere()
    if (!isDue || isAsking || document.hidden || isAnySurfaceOpen()) return
    isAsking = true
    const count = await countWaiting()
    isAsking = false
    // What the user has opened meanwhile goes first.
    if (count === null || isAnySurfaceOpen()) return
    review.updateLastRefreshTime(today)
    if (count === 0) return
    snackbarService.show({
      message: translate('notify.home_offer', { count }),
      buttonText: translate('notify.home_offer_start'),
      duration: OFFER_MS,
      closable: true,
      onShow: () => review.setShowDailyReviewCard(true),
      onClose: () => review.setShowDailyReviewCard(false),
      onButtonClick: () => openSheet('daily_review'),
    })
  }

  // The client stays open for days, and its window perhaps in sight.
  useListener(document, 'visibilitychange', offer)
  useListener(window, 'focus', offer)
  void offer()
  return () => null
})
