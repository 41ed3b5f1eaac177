import { collation } from '@common/collation'
import type { MemoRecord } from '../records'
import { factsOf, type MemoFacts } from './memoFacts'

/** How a list is sorted: by creation or by the last edit, newest or oldest first. */
export type SortCondition =
  | 'sortedCreationTimesDesc'
  | 'sortedCreationTimesAsc'
  | 'sortedEditTimestampsDesc'
  | 'sortedEditTimestampsAsc'

export interface MemoOrder {
  by: 'created' | 'edited'
  isNewestFirst: boolean
}

/** Anything unknown means the newest creation first: stored settings may hold it. */
export const orderOf = (condition?: string | null): MemoOrder => ({
  by: condition?.startsWith('sortedEditTimestamps') ? 'edited' : 'created',
  isNewestFirst: condition !== 'sortedCreationTimesAsc' && condition !== 'sortedEditTimestampsAsc',
})

const slugs = collation()

type Sortable = Pick<MemoFacts, 'slug' | 'created' | 'edited'>

/** Memos of one second stand by their slugs, in the same order whichever way the list runs. */
export function compareMemos({ by, isNewestFirst }: MemoOrder): (a: Sortable, b: Sortable) => number {
  const direction = isNewestFirst ? -1 : 1
  return (a, b) => direction * (a[by] - b[by]) || direction * (a.created - b.created) || slugs(a.slug, b.slug)
}

/** Sorts memos at hand, in place. */
export function applySorting(memos: MemoRecord[], condition?: string | null): MemoRecord[] {
  const compare = compareMemos(orderOf(condition))
  const facts = new Map(memos.map((memo) => [memo, factsOf(memo)]))
  return memos.sort((a, b) => compare(facts.get(a)!, facts.get(b)!))
}
