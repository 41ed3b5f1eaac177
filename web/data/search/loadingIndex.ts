import type { LocalDatabase } from '../database'
import type { MemoRecord } from '../records'
import { MemoIndex } from './memoIndex'

/** The first part is small, so that there is soon something to answer from. */
const FIRST_PART = 250
const LARGEST_PART = 1000

/** So many parts are read at once: the database works on the next ones while one of them is taken in. */
const PARTS_AHEAD = 4

/** An index that is filled from the database, newest memos first. Until it is complete it can answer for those. */
export class LoadingIndex {
  readonly index: MemoIndex
  isComplete = false
  /** Settles at the end, also when the loading was stopped before. */
  readonly end: Promise<void>
  readonly #database: LocalDatabase
  /** Read anew since the loading began. What a part holds of them may be older. */
  readonly #changed = new Set<number>()
  #isStopped = false

  constructor(database: LocalDatabase, { texts }: { texts: boolean }) {
    this.#database = database
    this.index = new MemoIndex({ hasTexts: texts })
    this.end = this.#load()
  }

  stop(): void {
    this.#isStopped = true
  }

  /** Takes a memo as it is now; none when it is gone. */
  change(id: number, memo: MemoRecord | undefined): void {
    if (!this.isComplete) this.#changed.add(id)
    if (memo) this.index.put(memo)
    else this.index.remove(id)
  }

  async #load(): Promise<void> {
    const { memos } = this.#database
    const [first] = await memos.orderBy('id').limit(1).primaryKeys()
    const [last] = await memos.orderBy('id').reverse().limit(1).primaryKeys()
    const ahead: Promise<MemoRecord[]>[] = []
    let next = last ?? 0
    let size = FIRST_PART
    const readAhead = () => {
      while (first !== undefined && next >= first && ahead.length < PARTS_AHEAD) {
        ahead.push(
          memos
            .where('id')
            .between(next - size, next, false, true)
            .toArray(),
        )
        next -= size
        size = Math.min(2 * size, LARGEST_PART)
      }
    }
    for (readAhead(); ahead.length; readAhead()) {
      const part = await ahead.shift()!
      if (this.#isStopped) {
        await Promise.allSettled(ahead)
        return
      }
      this.index.putAll(part.filter(({ id }) => !this.#changed.has(id!)))
    }
    this.#changed.clear()
    this.isComplete = true
  }
}
