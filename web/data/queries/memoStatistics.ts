/** Sums over the facts of memos, which come with the oldest creation first. */
import { localDay } from '../counts/memoTally'
import type { MemoFacts } from './memoFacts'

export interface PeriodMemoStats {
  /** Memos in the period. */
  count: number
  /** By day, "YYYY-MM-DD", as the next. */
  memoCountByDay: Record<string, number>
  wordCountByDay: Record<string, number>
  /** Characters, without markup. */
  wordCount: number
  /** Days with memos. */
  days: number
  /** Distinct tag paths, parents included. */
  tagCount: number
}

export function summarisePeriod(memos: Iterable<MemoFacts>): PeriodMemoStats {
  const memoCountByDay: Record<string, number> = {}
  const wordCountByDay: Record<string, number> = {}
  const tags = new Set<string>()
  let count = 0
  let wordCount = 0
  for (const { created, length, tags: paths } of memos) {
    const day = localDay(created)
    count++
    wordCount += length
    memoCountByDay[day] = (memoCountByDay[day] ?? 0) + 1
    wordCountByDay[day] = (wordCountByDay[day] ?? 0) + length
    for (const path of paths) tags.add(path)
  }
  const days = Object.keys(memoCountByDay).length
  return { count, memoCountByDay, wordCountByDay, wordCount, days, tagCount: tags.size }
}

export interface MemoStatBreakdown {
  /** Memos by length: each counts under the first bound that is not below it. */
  wordCountByRange: Record<string, number>
  /** Hour (0 to 23), weekday (0 for Sunday) and how many memos were written then. */
  memoCountByWeekAndHour: [hour: number, weekday: number, count: number][]
  memoCountBySource: { app: number; web: number; wx: number; api: number; other?: number }
  memoCountByType: { text: number; image: number; link: number }
  memoCountByDayArray: { date: string; count: number }[]
}

const LENGTH_BOUNDS = [50, 100, 150, 200, 250, 300, 350, 400, 450, 500, 1000]
const LONGEST = 1100

type SourceKind = keyof MemoStatBreakdown['memoCountBySource']
const SOURCE_KINDS: Partial<Record<string, SourceKind>> = {
  ios: 'app',
  android: 'app',
  mobile: 'app',
  web: 'web',
  wechat: 'wx',
  incoming_webhook: 'api',
}

/** Memos without content count nowhere here. */
export function breakDownMemos(memos: Iterable<MemoFacts>): MemoStatBreakdown {
  const ranges = new Map<number, number>()
  const hours = new Map<string, [number, number, number]>()
  const memoCountBySource: MemoStatBreakdown['memoCountBySource'] = { app: 0, web: 0, wx: 0, api: 0 }
  const memoCountByType = { text: 0, image: 0, link: 0 }
  const days = new Map<string, number>()
  for (const memo of memos) {
    if (!memo.hasContent) continue
    const range = LENGTH_BOUNDS.find((bound) => memo.length <= bound) ?? LONGEST
    ranges.set(range, (ranges.get(range) ?? 0) + 1)

    const date = new Date(memo.created * 1000)
    const time = `${date.getHours()} ${date.getDay()}`
    const cell = hours.get(time)
    if (cell) cell[2]++
    else hours.set(time, [date.getHours(), date.getDay(), 1])

    const source = SOURCE_KINDS[memo.source ?? ''] ?? 'other'
    memoCountBySource[source] = (memoCountBySource[source] ?? 0) + 1
    if (!memo.files && !memo.links) memoCountByType.text++
    if (memo.links) memoCountByType.link++
    memoCountByType.image += memo.images
    const day = localDay(memo.created)
    days.set(day, (days.get(day) ?? 0) + 1)
  }
  return {
    // Keys that are whole numbers stand in rising order by themselves.
    wordCountByRange: Object.fromEntries(ranges),
    memoCountByWeekAndHour: [...hours.values()],
    memoCountBySource,
    memoCountByType,
    memoCountByDayArray: [...days].map(([date, count]) => ({ date, count })),
  }
}
