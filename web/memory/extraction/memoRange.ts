import dayjs from 'dayjs'
import type { MemoryColdstartRequest } from '@common/memory'
import { unescapeHtml } from '@web/services/text'
import { useRootStore, useStatStore } from '@web/store'

export const DATE_RANGES = ['last7Days', 'month', 'none', 'custom'] as const
export const TAG_RANGES = ['all', 'contain'] as const
/** With fewer, a memory would say nothing. */
export const LEAST_MEMOS = 30

/** The memos that the memory is made of. */
export interface MemoRange {
  dateRange: (typeof DATE_RANGES)[number]
  /** "YYYY-MM-DD" or empty. */
  startDate: string
  endDate: string
  tagRange: (typeof TAG_RANGES)[number]
  tags: readonly string[]
}

export const wholeRange = (): MemoRange => ({
  dateRange: 'none',
  startDate: '',
  endDate: '',
  tagRange: 'all',
  tags: [],
})

const tagsOf = ({ tagRange, tags }: MemoRange) => (tagRange === 'contain' ? [...tags] : [])

export function buildColdstartBody(range: MemoRange, now: number): Omit<MemoryColdstartRequest, 'force'> {
  const before = (count: number, unit: 'day' | 'month') =>
    dayjs(now).subtract(count, unit).format('YYYY-MM-DD')
  const [begin_at, end_at] = {
    last7Days: [before(6, 'day'), before(0, 'day')],
    month: [before(1, 'month'), before(0, 'day')],
    custom: [range.startDate, range.endDate],
    none: [],
  }[range.dateRange]
  const tags = tagsOf(range)
  return { ...(begin_at && end_at && { begin_at, end_at }), ...(tags.length > 0 && { tags }) }
}

/** An estimate: it takes no notice of the days, and a memo with two of the tags counts twice. */
export function eligibleMemoCount(range: MemoRange): number {
  const tags = tagsOf(range)
  if (tags.length === 0) return useStatStore().memoCount
  return useRootStore().tags.reduce(
    (sum, { name, count }) => (tags.includes(unescapeHtml(name)) ? sum + count : sum),
    0,
  )
}
