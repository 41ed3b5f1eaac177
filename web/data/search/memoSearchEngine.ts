import { eachMemo } from '../eachMemo'
import type { LocalDatabase } from '../database'
import {
  breakDownMemos,
  summarisePeriod,
  type MemoStatBreakdown,
  type PeriodMemoStats,
} from '../queries/memoStatistics'
import { MemoIndex, type FoundMemos, type MemoQuery } from './memoIndex'

/** What the engine is asked, by the page or across the border of a worker. */
export interface MemoSearch {
  /** Loads the index, with the texts where a search will need them. */
  ensureInitialized(needs: { texts: boolean }): Promise<void>
  /** Reads changed memos again; "all" when they cannot be named. */
  refresh(ids: readonly number[] | 'all'): Promise<void>
  find(query: MemoQuery, now: number): Promise<FoundMemos>
  /** The ids of the live memos whose contents have one of these marks. */
  findMarked(marks: ReadonlySet<number>): Promise<number[]>
  /** Sums up the memos created between two moments in Unix seconds, both included. */
  summarise(from: number, to: number): Promise<PeriodMemoStats>
  breakDown(): Promise<MemoStatBreakdown>
}

/**
 * Keeps the index in step with the database. All steps run one after another: a question that follows a
 * change is answered with it.
 */
export class MemoSearchEngine implements MemoSearch {
  readonly #database: LocalDatabase
  #index: MemoIndex | null = null
  #lastStep: Promise<unknown> = Promise.resolve()

  constructor(database: LocalDatabase) {
    this.#database = database
  }

  ensureInitialized(needs: { texts: boolean }): Promise<void> {
    return this.#inTurn(async () => void (await this.#load(needs)))
  }

  refresh(ids: readonly number[] | 'all'): Promise<void> {
    return this.#inTurn(async () => {
      const index = this.#index
      if (!index) return
      if (ids === 'all') {
        this.#index = null
        await this.#load({ texts: index.hasTexts })
        return
      }
      const memos = await this.#database.memos.bulkGet([...ids])
      memos.forEach((memo, position) => (memo ? index.put(memo) : index.remove(ids[position]!)))
    })
  }

  find(query: MemoQuery, now: number): Promise<FoundMemos> {
    return this.#inTurn(async () => {
      const index = await this.#load({ texts: !!query.search })
      return index.find(query, now)
    })
  }

  findMarked(marks: ReadonlySet<number>): Promise<number[]> {
    return this.#inTurn(async () => (await this.#load({ texts: false })).findMarked(marks))
  }

  summarise(from: number, to: number): Promise<PeriodMemoStats> {
    return this.#inTurn(async () => {
      const memos = (await this.#load({ texts: false })).oldestFirst()
      return summarisePeriod(memos.filter(({ created }) => created >= from && created <= to))
    })
  }

  breakDown(): Promise<MemoStatBreakdown> {
    return this.#inTurn(async () => breakDownMemos((await this.#load({ texts: false })).oldestFirst()))
  }

  async #load({ texts }: { texts: boolean }): Promise<MemoIndex> {
    if (this.#index && (this.#index.hasTexts || !texts)) return this.#index
    const index = new MemoIndex({ hasTexts: texts })
    await eachMemo(this.#database, (memo) => index.put(memo))
    this.#index = index
    return index
  }

  #inTurn<Result>(step: () => Promise<Result>): Promise<Result> {
    const result = this.#lastStep.then(step)
    this.#lastStep = result.catch(() => undefined)
    return result
  }
}
