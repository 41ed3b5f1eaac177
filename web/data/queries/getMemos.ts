import type { DataContext } from '../context'
import { eachMemo } from '../eachMemo'
import type { LocalDatabase } from '../database'
import { prepareMemos } from '../preparation'
import { isLive, type MemoRecord } from '../records'
import type { MemoQuery } from '../search/memoIndex'
import { refreshAddresses } from './freshAddresses'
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
  if (!skipPrepare) {
    await prepareMemos(context, page.memos)
    refreshAddresses(context, page.memos)
  }
  // Whoever shows a list will filter or search it next. During a first load the index would slow that down.
  if (!context.state.isInit) context.search.loadSoon()
  return page
}

async function findMemos(context: DataContext, query: MemoQuery): Promise<MemoPage> {
  const { database, search, services, tell } = context
  const { total, ids, isPartial } = await search.find(query)
  if (isPartial)
    search.loadFor(query).then(
      () => tell('memo-list-updated'),
      (error) => services.environment.log.warn('The search index did not load', error),
    )
  // One may have been deleted since the index answered.
  return { total, memos: (await readMemos(database, ids)).filter(isLive) }
}

/** Where this many memos are wanted, reading all of them in the order of their keys is quicker. */
const MANY = 5000

async function readMemos(database: LocalDatabase, ids: readonly number[]): Promise<MemoRecord[]> {
  if (ids.length < MANY) return (await database.memos.bulkGet([...ids])).filter((memo) => memo !== undefined)
  const wanted = new Map<number, MemoRecord | null>(ids.map((id) => [id, null]))
  await eachMemo(database, (memo) => {
    if (wanted.has(memo.id!)) wanted.set(memo.id!, memo)
  })
  return [...wanted.values()].filter((memo) => memo !== null)
}
