/*
 * Passes a request on to the store and hands back the store's answer unchanged; a refusal because
 * of the limit on running tasks first brings up a dialog that can lead to the history sheet.
 */
import type { InsightTaskRequest } from '@common/insight/records'
import { dialogService } from '@web/kit'
import { translate } from '@web/shell/i18n'
import { openSheet } from '@web/shell/sheets'
import { useMemoInsightStore, type TaskStart } from '../store/memoInsight'

/** True when the user chose to look at the running ones. */
async function showRunningLimitDialog(): Promise<boolean> {
  const wantsProgress = await dialogService.confirm({
    title: translate('components.memoInsight.async.runningLimit.title'),
    content: translate('components.memoInsight.async.runningLimit.content'),
    confirmButtonText: translate('components.memoInsight.async.runningLimit.viewProgress'),
    cancelButtonText: translate('components.memoInsight.async.runningLimit.gotIt'),
    zIndex: 6020,
  })
  if (wantsProgress) openSheet('insight_history', {}, { forceOpen: true })
  return wantsProgress
}

/** When it fails, the user has been told why. */
export async function startInsightTask(request: InsightTaskRequest): Promise<TaskStart> {
  const start = await useMemoInsightStore().createInsightTask(request)
  // Awaited, so the caller gets the refusal only once the dialog has been answered. What the user
  // chose there doesn't alter the result.
  if (!start.ok && start.runningLimit) await showRunningLimitDialog()
  return start
}
