import { formatSecondsToDateString } from '@common/dates'
import { getMemoEditTimeLong, isLive, type MemoRecord } from '../records'
import { contentsOf, memoTypes } from '../memoTypes'

/** The local day of a moment in Unix seconds. */
export const localDay = (seconds: number): string => formatSecondsToDateString(seconds, 0).slice(0, 10)

/** Numbers by name. One that comes to nothing goes. */
export class Sums extends Map<string, number> {
  add(name: string, amount: number): void {
    const sum = (this.get(name) ?? 0) + amount
    if (sum) this.set(name, sum)
    else this.delete(name)
  }
}

/** Sums up what changes of memos mean for the counts. */
export class MemoTally {
  readonly totals = new Sums()
  readonly days = new Sums()
  readonly tags = new Sums()
  /** When a path was last given to a memo that did not have it, in Unix seconds. */
  readonly tagUse = new Map<string, number>()

  /** Takes one memo as it was and as it is now; either may be missing. */
  change(before: MemoRecord | undefined, after: MemoRecord | undefined): void {
    if (before && isLive(before)) this.#count(before, -1)
    else before = undefined
    if (!after || !isLive(after)) return
    this.#count(after, 1)
    const usedAt = getMemoEditTimeLong(after, 0)
    for (const path of after.tags ?? [])
      if (!before?.tags?.includes(path) && usedAt > (this.tagUse.get(path) ?? 0))
        this.tagUse.set(path, usedAt)
  }

  get isEmpty(): boolean {
    return !this.totals.size && !this.days.size && !this.tags.size && !this.tagUse.size
  }

  #count(memo: MemoRecord, amount: 1 | -1): void {
    this.totals.add('live', amount)
    const contents = contentsOf(memo)
    for (const { holds, count } of Object.values(memoTypes))
      if (holds(contents)) this.totals.add(count, amount)
    this.days.add(localDay(memo.created_at_long), amount)
    for (const path of memo.tags ?? []) this.tags.add(path, amount)
  }
}
