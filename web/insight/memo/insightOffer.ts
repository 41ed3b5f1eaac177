import { defineComponent } from 'vue'
import { MemoUtil } from '@web/content'
import type { MemoRecord } from '@web/data'
import { snackbarService } from '@web/kit'
import { eventTracker, useBusEvents } from '@web/services'
import { isAiEnabled } from '@web/shell/ai'
import { translate } from '@web/shell/i18n'
import { canShowInsightSnackbar, countInsightSnackbarShow } from './insightSnackbarCounter'
import { openMemoInsight } from './openMemoInsight'

/** A shorter memo gives an insight too little to go by. */
const SHORT_MEMO_LENGTH = 50
const OFFER_MS = 5000

function showMemoInsightSnackbarIfNeeded(memo: MemoRecord) {
  if (
    !isAiEnabled() ||
    !canShowInsightSnackbar() ||
    MemoUtil.getMemoWordCount(memo.content) <= SHORT_MEMO_LENGTH
  )
    return
  snackbarService.show({
    message: translate('components.memoInsight.snackbar.publish_success'),
    buttonText: translate('components.memoInsight.snackbar.insight_action'),
    duration: OFFER_MS,
    onShow() {
      countInsightSnackbarShow()
      eventTracker.track('homepage_insight_snackbar_view')
    },
    onButtonClick() {
      eventTracker.track('homepage_insight_snackbar_click')
      openMemoInsight(memo.slug)
    },
  })
}

/** Draws nothing: it offers an insight over each longer memo that the user has just written. */
export default defineComponent(() => {
  useBusEvents({ newMemoCreated: showMemoInsightSnackbarIfNeeded })
  return () => null
})
