/** Which memos a perspective reads. The page counts and the service reads by the same `filterOfScope`. */
import { isRecord, isText } from '../checks'

export const PRIMARY_DATE_RANGES = [
  'today',
  'this_week',
  'this_month',
  'recent_7_days',
  'recent_30_days',
  'all',
  'custom',
] as const
export const MORE_DATE_RANGES = ['yesterday', 'last_week', 'last_month'] as const
export const TAG_RANGES = ['all', 'include', 'exclude'] as const

export type DateRange = (typeof PRIMARY_DATE_RANGES | typeof MORE_DATE_RANGES)[number]
export type TagRange = (typeof TAG_RANGES)[number]

export interface InsightScope {
  date_range: DateRange
  tag_range: TagRange
  /** Whole paths. A parent stands for the tags below it too. */
  tags: string[]
  /** "YYYY-MM-DD" or empty; only in a custom range. */
  start_date?: string
  end_date?: string
}

/** With fewer there is nothing to compare. */
export const LEAST_MEMOS_OF_INSIGHT = 2

const OLDER_DATE_RANGES = new Map<unknown, DateRange>([
  ['last7Days', 'recent_7_days'],
  ['week', 'this_week'],
  ['month', 'this_month'],
])

const normalizeDateRange = (value: unknown): DateRange =>
  OLDER_DATE_RANGES.get(value) ??
  [...PRIMARY_DATE_RANGES, ...MORE_DATE_RANGES].find((range) => range === value) ??
  'all'

const normalizeTagRange = (value: unknown): TagRange =>
  value === 'contain' ? 'include' : (TAG_RANGES.find((range) => range === value) ?? 'all')

/** Reads a form, or a scope of any age. What is missing narrows nothing. */
export function normalizeScope(given: unknown): InsightScope {
  const form = isRecord(given) ? given : {}
  const date_range = normalizeDateRange(form.date_range)
  const tag_range = normalizeTagRange(form.tag_range)
  const tags = tag_range !== 'all' && Array.isArray(form.tags) ? form.tags.filter(isText).filter(Boolean) : []
  if (date_range !== 'custom') return { date_range, tag_range, tags }
  const firstText = (...values: unknown[]) => values.filter(isText).find(Boolean) ?? ''
  const start_date = firstText(form.start_date, form.startDate)
  return { date_range, tag_range, tags, start_date, end_date: firstText(form.end_date, form.endDate) }
}

/** Days of the calendar are reckoned in UTC, where each is as long as the other. */
const dayOf = (year: number, month: number, day: number) =>
  new Date(Date.UTC(year, month, day)).toISOString().slice(0, 10)

function readDay(text: string | undefined): string | null {
  const [, year, month, day] = /^(\d{4})[-/](\d\d?)[-/](\d\d?)/.exec(text ?? '') ?? []
  return year ? dayOf(Number(year), Number(month) - 1, Number(day)) : null
}

type Days = { startDate: string | null; endDate: string | null }

/** The first and the last day of a range, seen from `today` ("YYYY-MM-DD"). Weeks begin on Monday. */
export function resolveDateRange(range: unknown, today: string, start?: string, end?: string): Days {
  const date = new Date(`${today}T00:00:00Z`)
  const [year, month, day] = [date.getUTCFullYear(), date.getUTCMonth(), date.getUTCDate()]
  const monday = -((date.getUTCDay() + 6) % 7)
  const days = (first: number, last: number) => ({
    startDate: dayOf(year, month, day + first),
    endDate: dayOf(year, month, day + last),
  })
  const wholeMonth = (index: number) => ({
    startDate: dayOf(year, index, 1),
    endDate: dayOf(year, index + 1, 0),
  })
  const ranges: Record<DateRange, Days> = {
    today: days(0, 0),
    yesterday: days(-1, -1),
    this_week: days(monday, monday + 6),
    last_week: days(monday - 7, monday - 1),
    this_month: wholeMonth(month),
    last_month: wholeMonth(month - 1),
    recent_7_days: days(-6, 0),
    recent_30_days: days(-29, 0),
    custom: { startDate: readDay(start), endDate: readDay(end) },
    all: { startDate: null, endDate: null },
  }
  return ranges[normalizeDateRange(range)]
}

/** Live memos that were written on these days, carry one of the first tags and none of the second. */
export interface ScopeFilter {
  /** Both or neither. Both days count, from midnight to midnight where the user is. */
  start_date: string | null
  end_date: string | null
  /** An empty list filters nothing. */
  contain_tags: string[]
  deny_tags: string[]
}

export function filterOfScope(given: unknown, today: string): ScopeFilter {
  const { date_range, tag_range, tags, start_date, end_date } = normalizeScope(given)
  const { startDate, endDate } = resolveDateRange(date_range, today, start_date, end_date)
  return {
    start_date: endDate && startDate,
    end_date: startDate && endDate,
    contain_tags: tag_range === 'include' ? tags : [],
    deny_tags: tag_range === 'exclude' ? tags : [],
  }
}
