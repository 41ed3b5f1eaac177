/*
 * Turns an entry of the insight history into the key and texts of a list row, and tells whether it
 * is running or finished but unseen.
 */
import { translate } from '@web/shell/i18n'
import type { InsightTask } from '../api/insightTasks'
import { findTemplateTitle, isOfChosenMemos } from '../report/titles'
import { keyOfEntry } from '../store/memoInsight'

export const isRunning = ({ status }: InsightTask): boolean => status === 'running'
export const isUnviewed = ({ status, viewed }: InsightTask): boolean => status === 'completed' && !viewed

/** An entry of the history as its list shows it. */
export function rowOf(entry: InsightTask) {
  const title =
    entry.title || (isRunning(entry) ? translate('components.memoInsight.async.history.runningTitle') : '')
  // A template's title is looked up only if the entry has no name of its own and isn't about
  // chosen memos.
  const perspective =
    entry.template_name || (isOfChosenMemos(entry.source) ? '' : findTemplateTitle(entry.template_id))
  const state = isRunning(entry)
    ? translate('components.memoInsight.async.history.runningSubtitle')
    : translate('components.memoInsight.history.created_at', { date: entry.created_at })
  // A perspective that merely repeats the title is left out, and the state stands alone.
  const subtitle = perspective && perspective !== title ? `${perspective} · ${state}` : state
  const key = keyOfEntry(entry)
  return { key, chat_id: key, title, subtitle, showArrow: false, entry }
}
