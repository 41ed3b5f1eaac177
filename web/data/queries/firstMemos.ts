/**
 * The first memos of the two lists that a page opens with, all memos and those of one tag, while the
 * index still loads. They are read in the order of the list, until there are enough of them.
 */
import { Dexie, type Collection } from 'dexie'
import type { DataContext } from '../context'
import { getTotals } from '../counts/readCounts'
import { isLive, type MemoRecord } from '../records'
import type { MemoQuery } from '../search/memoIndex'
import type { MemoPage } from './getMemos'
import { factsOf } from './memoFacts'
import { namesOfTags } from './memoFilter'
import { applySorting, orderOf } from './memoOrder'
import { rowsWith } from '../rowsWith'

/** Reading more memos than this takes longer than waiting for the index. */
const MOST_READ = 2000

/** Null when the index should answer. */
export async function readFirstMemos(context: DataContext, query: MemoQuery): Promise<MemoPage | null> {
  const { tag, sort, offset = 0, limit = Infinity, isPartEnough: _isPartEnough, ...others } = query
  const wanted = offset + limit
  const isGiven = (value: unknown) =>
    value !== undefined && value !== null && value !== '' && !(Array.isArray(value) && !value.length)
  const isNarrowed = Object.values(others).some(isGiven)
  if (context.search.isReady || isNarrowed || wanted > MOST_READ) return null

  const { database } = context
  const page = (total: number, memos: MemoRecord[]): MemoPage => ({
    total,
    memos: applySorting(memos, sort).slice(offset, wanted),
  })
  const { live } = await getTotals(database)
  const paths = [...namesOfTags(tag)]
  if (!paths.length) return page(live, await readInOrder(context, sort, wanted, () => true))

  const used = await rowsWith(database.tags, 'name', paths)
  if (!used.length) return page(0, [])
  const { name, count } = used[0]!
  if (used.length > 1) return null
  // A rare tag is found by itself; a frequent one turns up soon among all memos.
  if (count <= MOST_READ / 2)
    return page(count, await database.memos.where('tags').equals(name).filter(isLive).toArray())
  if ((wanted * live) / count > MOST_READ) return null
  return page(count, await readInOrder(context, sort, wanted, (memo) => memo.tags.includes(name)))
}

/** Reads until `wanted` memos are found, and on to the end of their last second: its memos have an order too. */
async function readInOrder(
  { database }: DataContext,
  sort: string | null | undefined,
  wanted: number,
  isWanted: (memo: MemoRecord) => boolean,
): Promise<MemoRecord[]> {
  const { by, isNewestFirst } = orderOf(sort)
  const index = by === 'edited' ? 'local_updated_at_long' : 'created_at_long'
  const live: Collection<MemoRecord, number> = database.memos
    .where(`[deleted_at_long+${index}]`)
    .between([0, Dexie.minKey], [0, Dexie.maxKey])
  const found: MemoRecord[] = []
  const isEnough = (memo: MemoRecord) =>
    found.length >= wanted && factsOf(memo)[by] !== factsOf(found[wanted - 1]!)[by]
  await (isNewestFirst ? live.reverse() : live).until(isEnough).each((memo) => {
    if (isWanted(memo)) found.push(memo)
  })
  return found
}
