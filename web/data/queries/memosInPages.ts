/**
 * For work on all memos, which must never hold them all: first their keys, then the memos a page at a time. What is
 * written meanwhile moves no memo from one page to another.
 */
import type { DataContext } from '../context'
import { isLive, type MemoRecord } from '../records'
import { rowsWith } from '../rowsWith'
import type { MemoFilter } from './memoFilter'
import { applySorting } from './memoOrder'

/** Memos by their slugs, or by a filter; null for all of them. */
export type MemoChoice = { slugs: readonly string[] } | MemoFilter | null

/** The keys of the live memos that were created from one second up to, but not in, another; the newest first. */
export async function getMemoIdsCreatedIn(
  { database }: DataContext,
  from: number,
  before: number,
): Promise<number[]> {
  const live = database.memos.where('[deleted_at_long+created_at_long]').between([0, from], [0, before])
  return (await live.primaryKeys()).reverse()
}

/** The keys of the chosen live memos, newest creation first. */
export async function getMemoIds(context: DataContext, choice: MemoChoice): Promise<number[]> {
  if (!choice) return getMemoIdsCreatedIn(context, -Infinity, Infinity)
  const { database, search } = context
  if (!('slugs' in choice))
    return (await search.find({ ...choice, sort: null, offset: 0, limit: undefined })).ids

  // A memo may have got the service's slug since it was chosen.
  const found = await Promise.all(
    ['slug', 'fake_slug'].map((index) => rowsWith(database.memos, index, choice.slugs)),
  )
  return [...new Set(applySorting(found.flat().filter(isLive)).map(({ id }) => id!))]
}

/** Reading a stretch of the table is far quicker than asking for each row, even where some are read in vain. */
const WIDEST_GAP = 4

/** Those of these memos that are still live, as they are stored and in this order. */
export async function getMemosByIds(
  { database }: DataContext,
  ids: readonly number[],
): Promise<MemoRecord[]> {
  const stretches: [first: number, last: number][] = []
  for (const id of [...ids].sort((a, b) => a - b)) {
    const stretch = stretches.at(-1)
    if (stretch && id - stretch[1] <= WIDEST_GAP) stretch[1] = id
    else stretches.push([id, id])
  }
  const read = ([first, last]: [number, number]) =>
    database.memos.where('id').between(first, last, true, true).toArray()
  const rows = await database.transaction('r', database.memos, () => Promise.all(stretches.map(read)))
  const byId = new Map(rows.flat().map((memo) => [memo.id, memo]))
  return ids.flatMap((id) => byId.get(id) ?? []).filter(isLive)
}
