import { DBUtil, isLocalSlug, type MemoRecord } from '@web/data'
import { snackbarService } from '@web/kit'
import { eventTracker } from '@web/services'
import { sleep } from '@web/services/pacing'
import { passAiSwitch } from '@web/shell/ai'
import { translate } from '@web/shell/i18n'
import { openSheet } from '@web/shell/sheets'
import { resetInsightSnackbarCount } from './insightSnackbarCounter'

const LONGEST_WAIT_MS = 8000
const RETRY_MS = 300

/** A memo that was just written gets the service's slug with the next sync. */
async function serverSlugOf(slug: string): Promise<string | null> {
  if (!isLocalSlug(slug)) return slug
  const end = Date.now() + LONGEST_WAIT_MS
  do {
    const synced = await DBUtil.getMemoByFakeSlug(slug)
    if (synced) return synced.slug
    await sleep(RETRY_MS)
  } while (Date.now() < end)
  return null
}

const waiting = new Set<string>()

/** Runs an insight over one memo. The sheet asks for consent. */
export async function openMemoInsight(slug: string): Promise<void> {
  resetInsightSnackbarCount()
  if (!slug || waiting.has(slug) || !passAiSwitch()) return
  waiting.add(slug)
  const serverSlug = await serverSlugOf(slug).finally(() => waiting.delete(slug))
  if (serverSlug) openSheet('memo_insight', { data: { slugs: [serverSlug], source: 'memo' } })
  else snackbarService.show(translate('components.memoInsight.snackbar.notSynced'))
}

export function handleMemoInsightClick(
  { slug }: MemoRecord,
  source: 'menu' | 'slide' | 'review',
): Promise<void> {
  if (source === 'review') eventTracker.track('daily_review_insight_click')
  else eventTracker.track('memo_action_insight_click', { source })
  return openMemoInsight(slug)
}
