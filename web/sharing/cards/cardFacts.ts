import type { Dayjs } from 'dayjs'

/** What a card may show around the memo. Each design chooses among it. */
export interface CardFacts {
  /** Whether to show the user's name and counts. */
  includeStat: boolean
  includeLogo: boolean
  name: string
  /** When the memo was written. */
  date: Dayjs
  memoCount: number
  usedDayCount: number
  /** How many memos were written before this one. */
  memoIndex: number
}

/** "12 MEMOS · 30 DAYS" */
export const statisticsOf = ({ memoCount, usedDayCount }: CardFacts): string =>
  (memoCount > 0 ? `${memoCount} MEMOS` : '') + (usedDayCount > 0 ? ` · ${usedDayCount} DAYS` : '')
