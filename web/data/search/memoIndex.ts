/**
 * All live memos in memory, as far as lists, searches and statistics need them: their facts and their
 * texts. 100,000 of them are looked through in less time than one frame takes; reading them from the
 * database takes seconds. The memos themselves stay in the database and are read by the page that shows them.
 */
import { compileFilter, type MemoFilter } from '../queries/memoFilter'
import { factsOf, type MemoFacts } from '../queries/memoFacts'
import { compareMemos, orderOf, type MemoOrder } from '../queries/memoOrder'
import { hasWords, searchText, searchWords } from '../queries/searchText'
import { isLive, type MemoRecord } from '../records'

export interface MemoQuery extends MemoFilter {
  /** A `SortCondition`; anything else means the newest creation first. */
  sort?: string | null
  offset?: number
  /** No limit when missing. */
  limit?: number
}

/** The memos of a page by their local keys, in order, and how many there are in all. */
export interface FoundMemos {
  total: number
  ids: number[]
}

interface Entry extends MemoFacts {
  /** Empty while the index holds no texts. */
  text: string
}

interface SortedEntries {
  entries: Entry[]
  compare: (a: Entry, b: Entry) => number
}

export class MemoIndex {
  /** Texts take most of the memory. Lists and statistics do without. */
  readonly hasTexts: boolean
  readonly #entries = new Map<number, Entry>()
  /** All entries in each order that was asked for. A change moves one entry; sorting anew takes far longer. */
  readonly #sorted = new Map<string, SortedEntries>()
  /** One copy of each path: memos share them by the thousand. */
  readonly #paths = new Map<string, string>()

  constructor({ hasTexts }: { hasTexts: boolean }) {
    this.hasTexts = hasTexts
  }

  /** Takes a memo as it is now; a deleted one goes. */
  put(memo: MemoRecord): void {
    this.remove(memo.id!)
    if (!isLive(memo)) return
    const facts = factsOf(memo)
    const entry: Entry = {
      ...facts,
      tags: facts.tags.map((path) => this.#onePath(path)),
      text: this.hasTexts ? searchText(memo.content) : '',
    }
    this.#entries.set(entry.id, entry)
    for (const { entries, compare } of this.#sorted.values())
      entries.splice(positionOf(entry, entries, compare), 0, entry)
  }

  remove(id: number): void {
    const entry = this.#entries.get(id)
    if (!entry) return
    this.#entries.delete(id)
    for (const { entries, compare } of this.#sorted.values())
      entries.splice(positionOf(entry, entries, compare), 1)
  }

  /** `now` is epoch milliseconds. */
  find({ sort, offset = 0, limit = Infinity, ...filter }: MemoQuery, now: number): FoundMemos {
    const entries = this.#inOrder(orderOf(sort))
    const holds = compileFilter(filter, now)
    const words = searchWords(filter.search)
    const idOf = ({ id }: Entry) => id
    if (!holds && !words.length)
      return { total: entries.length, ids: entries.slice(offset, offset + limit).map(idOf) }

    const ids: number[] = []
    let total = 0
    for (const entry of entries) {
      if (holds && !holds(entry)) continue
      if (words.length && !hasWords(entry.text, words)) continue
      if (total >= offset && ids.length < limit) ids.push(entry.id)
      total++
    }
    return { total, ids }
  }

  /** The facts of all live memos, oldest creation first. */
  oldestFirst(): readonly MemoFacts[] {
    return this.#inOrder({ by: 'created', isNewestFirst: false })
  }

  #inOrder(order: MemoOrder): readonly Entry[] {
    const name = `${order.by} ${order.isNewestFirst}`
    let sorted = this.#sorted.get(name)
    if (!sorted) {
      const compare = compareMemos(order)
      sorted = { entries: [...this.#entries.values()].sort(compare), compare }
      this.#sorted.set(name, sorted)
    }
    return sorted.entries
  }

  #onePath(path: string): string {
    const known = this.#paths.get(path)
    if (known === undefined) this.#paths.set(path, path)
    return known ?? path
  }
}

/** Where an entry stands or belongs among sorted ones. No two compare as equal: their slugs differ. */
function positionOf(entry: Entry, entries: readonly Entry[], compare: SortedEntries['compare']): number {
  let low = 0
  let high = entries.length
  while (low < high) {
    const middle = (low + high) >>> 1
    if (compare(entries[middle]!, entry) < 0) low = middle + 1
    else high = middle
  }
  return low
}
