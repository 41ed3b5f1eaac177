/**
 * All live memos in memory, as far as lists, searches and statistics need them: their facts and their
 * texts. 100,000 of them are looked through in less time than one frame takes; reading them from the
 * database takes seconds. The memos themselves stay in the database and are read by the page that shows them.
 */
import { compileFilter, type MemoFilter } from '../queries/memoFilter'
import { factsOf, type MemoFacts } from '../queries/memoFacts'
import { compareMemos, orderOf, type MemoOrder } from '../queries/memoOrder'
import { searchText, searchWords } from '../queries/searchText'
import { isLive, type MemoRecord } from '../records'
import { TextPiles } from './textPiles'

export interface MemoQuery extends MemoFilter {
  /** A `SortCondition`; anything else means the newest creation first. */
  sort?: string | null
  offset?: number
  /** No limit when missing. */
  limit?: number
  /**
   * The first search after a start has to read all texts. With this it answers from the newest as soon as they have
   * something to show; `memo-list-updated` tells when the rest is there.
   */
  isPartEnough?: boolean
}

/** The memos of a page by their local keys, in order, and how many there are in all. */
export interface FoundMemos {
  total: number
  ids: number[]
  /** Only some memos were looked at so far. */
  isPartial?: true
}

export interface MemoTraits {
  /** Of the contents, by `markOf`. */
  marks: ReadonlySet<number>
  /** Of creation, in Unix seconds. */
  seconds: ReadonlySet<number>
  slugs: ReadonlySet<string>
}

interface SortedMemos {
  memos: MemoFacts[]
  compare: (a: MemoFacts, b: MemoFacts) => number
}

export class MemoIndex {
  /** Texts take most of the memory. Lists and statistics do without: then there are none. */
  readonly #texts: TextPiles | null
  readonly #memos = new Map<number, MemoFacts>()
  /** All memos in each order that was asked for. A change moves one of them; sorting anew takes far longer. */
  readonly #sorted = new Map<string, SortedMemos>()
  /** One copy of each path: memos share them by the thousand. */
  readonly #paths = new Map<string, string>()

  constructor({ hasTexts }: { hasTexts: boolean }) {
    this.#texts = hasTexts ? new TextPiles() : null
  }

  get hasTexts(): boolean {
    return this.#texts !== null
  }

  /** Takes a memo as it is now; a deleted one goes. */
  put(memo: MemoRecord): void {
    this.remove(memo.id!)
    if (!isLive(memo)) return
    const facts = factsOf(memo)
    facts.tags = facts.tags.map((path) => this.#onePath(path))
    this.#memos.set(facts.id, facts)
    this.#texts?.put(facts.id, searchText(memo.content))
    for (const { memos, compare } of this.#sorted.values())
      memos.splice(positionOf(facts, memos, compare), 0, facts)
  }

  /** Takes many memos. Sorting all of them later is quicker than finding a place for each. */
  putAll(memos: readonly MemoRecord[]): void {
    this.#sorted.clear()
    for (const memo of memos) this.put(memo)
  }

  remove(id: number): void {
    const facts = this.#memos.get(id)
    if (!facts) return
    this.#memos.delete(id)
    this.#texts?.remove(id)
    for (const { memos, compare } of this.#sorted.values()) memos.splice(positionOf(facts, memos, compare), 1)
  }

  /** `now` is epoch milliseconds. */
  find(query: MemoQuery, now: number): FoundMemos {
    const { sort, offset = 0, limit = Infinity, isPartEnough: _isPartEnough, ...filter } = query
    const memos = this.#inOrder(orderOf(sort))
    const holds = compileFilter(filter, now)
    const hits = searchWords(filter.search).map((word) => this.#texts?.find(word) ?? new Set<number>())
    if (!holds && !hits.length)
      return { total: memos.length, ids: memos.slice(offset, offset + limit).map(({ id }) => id) }

    const ids: number[] = []
    let total = 0
    for (const memo of memos) {
      if (hits.length && !hits.every((found) => found.has(memo.id))) continue
      if (holds && !holds(memo)) continue
      if (total >= offset && ids.length < limit) ids.push(memo.id)
      total++
    }
    return { total, ids }
  }

  /** The memos that have one of these traits: all that can equal another one, and few besides. */
  findAlike({ marks, seconds, slugs }: MemoTraits): number[] {
    const ids: number[] = []
    for (const { id, mark, created, slug } of this.#memos.values())
      if (marks.has(mark) || seconds.has(created) || slugs.has(slug)) ids.push(id)
    return ids
  }

  /** The facts of all live memos, oldest creation first. */
  oldestFirst(): readonly MemoFacts[] {
    return this.#inOrder({ by: 'created', isNewestFirst: false })
  }

  #inOrder(order: MemoOrder): readonly MemoFacts[] {
    const name = `${order.by} ${order.isNewestFirst}`
    let sorted = this.#sorted.get(name)
    if (!sorted) {
      const compare = compareMemos(order)
      sorted = { memos: [...this.#memos.values()].sort(compare), compare }
      this.#sorted.set(name, sorted)
    }
    return sorted.memos
  }

  #onePath(path: string): string {
    const known = this.#paths.get(path)
    if (known === undefined) this.#paths.set(path, path)
    return known ?? path
  }
}

/** Where a memo stands or belongs among sorted ones. No two compare as equal: their slugs differ. */
function positionOf(memo: MemoFacts, memos: readonly MemoFacts[], compare: SortedMemos['compare']): number {
  let low = 0
  let high = memos.length
  while (low < high) {
    const middle = (low + high) >>> 1
    if (compare(memos[middle]!, memo) < 0) low = middle + 1
    else high = middle
  }
  return low
}
