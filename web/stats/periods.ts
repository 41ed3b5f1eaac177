/** Months and years of the calendar, and what the views make of a period's counts. A month is "YYYY-MM". */
import dayjs from 'dayjs'
import { twoDigits } from '@common/numbers'
import type { PeriodMemoStats } from '@web/data'

export interface Series {
  xAxis: string[]
  series: number[]
}

export interface SummaryMonthData extends PeriodMemoStats {
  month: string
  /** The most memos of one day, and the most characters. */
  maxDay: number
  maxWordDay: number
}

export interface SummaryYearData extends Pick<PeriodMemoStats, 'count' | 'wordCount' | 'days'> {
  year: string
  memoCountChart: Series
  wordCountChart: Series
  dayCountChart: Series
}

const numbered = (prefix: string, count: number) =>
  Array.from({ length: count }, (_, index) => `${prefix}-${twoDigits(index + 1)}`)

export const isMonth = (text: string | null): text is string =>
  /^[1-9]\d{3}-(0[1-9]|1[0-2])$/.test(text ?? '')

export const datesOf = (month: string): string[] => numbered(month, dayjs(month).daysInMonth())

/** How many days of its first week, which begins on Monday, belong to the month before. */
export const leadingBlanks = (month: string): number => (dayjs(month).day() + 6) % 7

/** Newest first. Of the present year, only those that have begun. */
export function monthsOf(year: string, now: number): string[] {
  const today = dayjs(now)
  return numbered(year, Number(year) === today.year() ? today.month() + 1 : 12).reverse()
}

/** From the present year back to that of a date text; the present one alone when there is no such way. */
export function yearsSince(date: string | undefined, now: number): string[] {
  const present = dayjs(now).year()
  const count = Math.max(present - (Number(date?.slice(0, 4)) || present), 0) + 1
  return Array.from({ length: count }, (_, index) => String(present - index))
}

export const monthDataOf = (month: string, stats: PeriodMemoStats): SummaryMonthData => ({
  ...stats,
  month,
  maxDay: Math.max(0, ...Object.values(stats.memoCountByDay)),
  maxWordDay: Math.max(0, ...Object.values(stats.wordCountByDay)),
})

export function yearDataOf(year: string, stats: PeriodMemoStats): SummaryYearData {
  const xAxis = numbered(year, 12)
  const byMonth = (valueOf: (date: string) => number): Series => ({
    xAxis,
    series: xAxis.map((month) => datesOf(month).reduce((sum, date) => sum + valueOf(date), 0)),
  })
  return {
    year,
    count: stats.count,
    wordCount: stats.wordCount,
    days: stats.days,
    memoCountChart: byMonth((date) => stats.memoCountByDay[date] ?? 0),
    wordCountChart: byMonth((date) => stats.wordCountByDay[date] ?? 0),
    dayCountChart: byMonth((date) => (stats.memoCountByDay[date] ? 1 : 0)),
  }
}

/** The calendar of a month has bounds of its own, other than the heat grid's. */
export const calendarLevel = (count: number): string =>
  count >= 10 ? 'dark_green' : count >= 6 ? 'green' : count > 0 ? 'light_green' : 'empty-cell'

/** "999", "1.2K" */
export const formatValue = (value: number): string =>
  value >= 1000 ? `${(value / 1000).toFixed(1)}K` : String(value)
