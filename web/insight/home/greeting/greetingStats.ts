/** The figures of the greeting are kept, so that no request delays it. A refresh serves the next opening. */
import { isNumber, isRecord, isText } from '@common/checks'
import { currentDay, formatDateStringToDateOnly } from '@common/dates'
import { newestWins } from '@web/services'
import { asJson, storedValue, useRootStore, useStatStore } from '@web/store'
import { fetchInsightHistory, normalizeInsightHistory } from '../../api/insightTasks'
import { countMemosByScope } from '../../scope/countMemosByScope'

export interface InsightGreetingStats {
  totalMemos: number
  insightCount: number
  lastInsightDate: string | null
  /**
   * Null where there is no insight yet or the count is unknown; 0 means that nothing was written
   * since.
   */
  memosSinceLastInsight: number | null
  memosThisMonth: number | null
}

type KeptStats = InsightGreetingStats & { userId: string; savedAt: string }

/**
 * Checks just two fields. Whose figures they are is compared on reading.
 */
const isKept = (value: unknown): value is KeptStats =>
  isRecord(value) && isText(value.savedAt) && isNumber(value.insightCount)
const kept = storedValue(
  'insight_home_greeting_stats',
  asJson<KeptStats | null>(isKept, () => null),
)

/**
 * Keeps the year and month of the day and puts the first behind them: "2024-03-17" becomes
 * "2024-03-01".
 */
const firstOfMonth = (moment: number) => `${currentDay(moment).slice(0, 8)}01`

/** The kept figures, brought up to date by what this device counts anyway. Null before the first refresh. */
export function readGreetingStats(): InsightGreetingStats | null {
  const stats = kept.read()
  if (!stats || stats.userId !== String(useRootStore().me?.id)) return null
  const { memoCount, stats: dailyCounts } = useStatStore()
  const days = Object.entries(dailyCounts ?? {})
  // Days are compared as text, which follows the calendar as long as year, month and day stand in
  // that order. The first day itself is included. Without daily counts the answer is null rather
  // than 0, so that the kept figure is used instead.
  const countSince = (first: string) =>
    days.length > 0
      ? days.reduce((sum, [day, count]) => (day >= first ? sum + (Number(count) || 0) : sum), 0)
      : null

  const month = firstOfMonth(Date.now())
  // A figure kept in February must not appear as that of March, so it serves only within the month
  // it was saved in.
  const isOfThisMonth = firstOfMonth(Date.parse(stats.savedAt)) === month
  const { insightCount, lastInsightDate } = stats
  return {
    insightCount,
    lastInsightDate,
    totalMemos: memoCount || stats.totalMemos,
    memosThisMonth: countSince(month) ?? (isOfThisMonth ? stats.memosThisMonth : null),
    memosSinceLastInsight: lastInsightDate
      ? (countSince(formatDateStringToDateOnly(lastInsightDate)) ?? stats.memosSinceLastInsight)
      : null,
  }
}

const beginRefresh = newestWins()

export async function refreshGreetingStats(): Promise<void> {
  const userId = useRootStore().me?.id
  if (!userId) return
  // Taken before the first wait, so that a refresh begun later makes this one outdated.
  const isNewest = beginRefresh()
  const outcome = await fetchInsightHistory({ page_size: 1 }, { silent: true })
  if (outcome.kind !== 'done') return
  const { history, total } = normalizeInsightHistory(outcome.data)
  // With a page size of 1, the first entry is taken as the last insight.
  const lastInsightDate = history[0]?.created_at || null
  const countSince = (start_date: string) =>
    countMemosByScope({ date_range: 'custom', start_date, end_date: currentDay(Date.now()) })
  const [memosThisMonth, memosSinceLastInsight] = await Promise.all([
    countSince(firstOfMonth(Date.now())),
    lastInsightDate ? countSince(formatDateStringToDateOnly(lastInsightDate)) : null,
  ])
  // Both requests may have taken a while; an outdated refresh must not overwrite newer figures.
  if (!isNewest()) return
  // The user's id is kept along, because the storage key is the same for all accounts. A missing
  // total falls back to the number of entries received.
  kept.write({
    userId: String(userId),
    totalMemos: useStatStore().memoCount,
    insightCount: Math.max(total || 0, history.length),
    lastInsightDate,
    memosSinceLastInsight,
    memosThisMonth,
    savedAt: new Date().toISOString(),
  })
}
