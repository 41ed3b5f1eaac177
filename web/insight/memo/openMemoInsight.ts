/*
 * Opens the insight sheet for one memo, and tracks clicks from the menu, a slide or the daily
 * review.
 */
import type { MemoRecord } from '@web/data'
import { eventTracker } from '@web/services'
import { passAiSwitch } from '@web/shell/ai'
import { openSheet } from '@web/shell/sheets'
import { resetInsightSnackbarCount } from './insightSnackbarCounter'

/** Runs an insight over one memo. The sheet asks for consent. */
export function openMemoInsight(slug: string): void {
  // Comes before the checks, so the count returns to 0 even when the switch keeps the sheet
  // closed.
  resetInsightSnackbarCount()
  if (slug && passAiSwitch()) openSheet('memo_insight', { data: { slugs: [slug], source: 'memo' } })
}

export function handleMemoInsightClick({ slug }: MemoRecord, source: 'menu' | 'slide' | 'review'): void {
  if (source === 'review') eventTracker.track('daily_review_insight_click')
  else eventTracker.track('memo_action_insight_click', { source })
  openMemoInsight(slug)
}
