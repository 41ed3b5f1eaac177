import type { DataContext } from '../context'
import { prepareMemos } from '../preparation'
import type { MemoRecord } from '../records'
import type { MemoQuery } from '../search/memoIndex'
import { readFirstMemos } from './firstMemos'

export interface MemoListQuery extends MemoQuery {
  /** Leaves out what only cards need: links, sync state and date texts. */
  skipPrepare?: boolean
}

export interface MemoPage {
  /** How many memos pass the filter, on this page and beyond. */
  total: number
  memos: MemoRecord[]
}

/** A page of the live memos that pass the filter. */
export async function getMemos(context: DataContext, query: MemoListQuery = {}): Promise<MemoPage> {
  const { skipPrepare = false, ...condition } = query
  const page = (await readFirstMemos(context, condition)) ?? (await findMemos(context, condition))
  if (!skipPrepare) await prepareMemos(context, page.memos)
  // Whoever shows a list will filter or search it next.
  context.search.loadSoon()
  return page
}

async function findMemos({ database, search }: DataContext, query: MemoQuery): Promise<MemoPage> {
  const { total, ids } = await search.find(query)
  const memos = await database.memos.bulkGet(ids)
  return { total, memos: memos.filter((memo) => memo !== undefined) }
}
