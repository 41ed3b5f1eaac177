import { memoTypes } from '../memoTypes'
import { Sums } from './memoTally'

/** One row holds the totals, and one for each month its days. A row per day would make first loads slow. */
export interface CountRow {
  /** "totals", or a month: "2026-12" */
  name: string
  /** By kind with "live" for all, or by day: "2026-12-24" */
  counts: Record<string, number>
  /** On the totals: the time zone whose days were counted. */
  zone?: string
  /** On the totals: the types of memos that were counted. */
  kinds?: string
}

export const TOTALS = 'totals'

export const currentZone = (): string => new Intl.DateTimeFormat().resolvedOptions().timeZone

const KINDS = Object.values(memoTypes)
  .map(({ count }) => count)
  .sort()
  .join()
/** Those of totals that don't say so. */
const FIRST_KINDS = 'image,link,no_tag,record,video'

export const emptyTotals = (): CountRow => ({ name: TOTALS, counts: {}, zone: currentZone(), kinds: KINDS })

export const countsAllTypes = ({ kinds = FIRST_KINDS }: CountRow): boolean => kinds === KINDS

export function addUp(row: CountRow, changes: Iterable<[string, number]>): CountRow {
  const counts = new Sums(Object.entries(row.counts))
  for (const [name, amount] of changes) counts.add(name, amount)
  return { ...row, counts: Object.fromEntries(counts) }
}

export function byMonth(days: Iterable<[string, number]>): Map<string, [string, number][]> {
  const months = new Map<string, [string, number][]>()
  for (const [day, count] of days) {
    const month = day.slice(0, 7)
    const list = months.get(month)
    if (list) list.push([day, count])
    else months.set(month, [[day, count]])
  }
  return months
}
