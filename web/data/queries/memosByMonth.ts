import type { DataContext } from '../context'
import { localDay } from '../counts/memoTally'
import type { MemoRecord } from '../records'
import { getMemos, type MemoPage } from './getMemos'
import type { MemoFilter } from './memoFilter'

export interface MemosByMonth {
  /** By month, "YYYY-MM": newest months first, and in each the newest memos first. */
  memosGroupByMonth: Record<string, MemoRecord[]>
  total: number
}

/** The live memos that pass a filter, as they are stored, by the month of their creation. */
export async function getMemosByMonth(context: DataContext, filter: MemoFilter = {}): Promise<MemosByMonth> {
  const { memos }: MemoPage = await getMemos(context, { ...filter, skipPrepare: true })
  const memosGroupByMonth: Record<string, MemoRecord[]> = {}
  for (const memo of memos) (memosGroupByMonth[localDay(memo.created_at_long).slice(0, 7)] ??= []).push(memo)
  return { memosGroupByMonth, total: memos.length }
}
