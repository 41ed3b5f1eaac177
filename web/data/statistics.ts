/** The numbers that the client shows about the user's writing. All count live memos, by their local day. */
import {
  formatDateToLong,
  getFirstDayOfMonth,
  getLastDayOfMonth,
  yearAgoLong,
  yearEndLong,
  yearStartLong,
} from '@common/dates'
import type { DateInput } from '@common/dates'
import type { DataContext } from './context'
import { localDay } from './counts/memoTally'
import { getDayCounts, getTotals } from './counts/readCounts'
import type { MemoKind } from './memoTypes'
import type { MemoStatBreakdown, PeriodMemoStats } from './queries/memoStatistics'

export async function getStats({ database }: DataContext): Promise<{
  /** Memos by the local day on which they were written, "YYYY-MM-DD". */
  stats: Record<string, number>
  memoCount: number
}> {
  return { stats: await getDayCounts(database), memoCount: (await getTotals(database)).live }
}

export const getMemoCount = async ({ database }: DataContext): Promise<number> =>
  (await getTotals(database)).live

/** How many memos each of the sidebar's filters shows. */
export async function getMemoSubmenuCounts({ database }: DataContext): Promise<Record<MemoKind, number>> {
  const { live: _live, ...kinds } = await getTotals(database)
  return kinds
}

/** A year, or the last twelve months. */
export async function getMemoCountByYear(
  { search, services }: DataContext,
  year?: number | string,
): Promise<PeriodMemoStats & { memoCount: number; year: number | string }> {
  const [from, to] = year
    ? [yearStartLong(Number(year)), yearEndLong(Number(year))]
    : [yearAgoLong(services.environment.clock.now()), Infinity]
  const period = await search.summarise(from, to)
  return { ...period, memoCount: period.count, year: year ?? '' }
}

/** The month that a date lies in. */
export const getMemoCountByMonth = ({ search }: DataContext, date: DateInput): Promise<PeriodMemoStats> =>
  search.summarise(formatDateToLong(getFirstDayOfMonth(date)), formatDateToLong(getLastDayOfMonth(date)))

/** All memos by length, time, origin and kind. */
export const getAllMemos = ({ search }: DataContext): Promise<MemoStatBreakdown> => search.breakDown()

/** How many memos are older than a moment in Unix seconds. */
export async function getMemoCountBeforeDate({ database }: DataContext, moment: number): Promise<number> {
  const today = localDay(moment)
  let count = await database.memos
    .where('[deleted_at_long+created_at_long]')
    .between([0, formatDateToLong(`${today} 00:00:00`)], [0, moment], true, false)
    .count()
  for (const [day, memos] of Object.entries(await getDayCounts(database))) if (day < today) count += memos
  return count
}
