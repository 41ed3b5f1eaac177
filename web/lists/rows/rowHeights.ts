/**
 * Where the rows of a long list stand. Rows that were drawn have their real height. The others have that of an
 * average row, and keep it until they are drawn: nothing moves because the guess about others got better.
 */
const FIRST_GUESS = 160

/** From the first row on, and before the second. */
export interface RowRange {
  start: number
  end: number
}

/** What the user saw before the rows changed. */
export interface SeenRows {
  keys: readonly unknown[]
  tops: Float64Array
  seen: RowRange
}

export class RowHeights {
  readonly #heights = new Map<unknown, number>()
  #keys: readonly unknown[] = []
  /** The top of each row, and the end of the last one; null when they are to be counted anew. */
  #tops: Float64Array | null = new Float64Array(1)

  get keys(): readonly unknown[] {
    return this.#keys
  }

  /** One more than there are rows. */
  get tops(): Float64Array {
    if (this.#tops) return this.#tops
    const tops = new Float64Array(this.#keys.length + 1)
    this.#keys.forEach((key, index) => (tops[index + 1] = tops[index]! + this.#heights.get(key)!))
    return (this.#tops = tops)
  }

  get total(): number {
    return this.tops.at(-1)!
  }

  setRows(keys: readonly unknown[]): void {
    const guess = this.#keys.length ? this.total / this.#keys.length : FIRST_GUESS
    for (const key of keys) if (!this.#heights.has(key)) this.#heights.set(key, guess)
    this.#keys = keys
    this.#tops = null
  }

  /** Answers by how much the row is higher than was known. */
  measure(key: unknown, height: number): number {
    const difference = height - (this.#heights.get(key) ?? height)
    this.#heights.set(key, height)
    if (difference) this.#tops = null
    return difference
  }

  /** The rows that stand between two heights. */
  between(top: number, bottom: number): RowRange {
    if (!this.#keys.length) return { start: 0, end: 0 }
    return { start: this.#indexAt(top), end: this.#indexAt(bottom) + 1 }
  }

  /** The row at a height; beyond the ends of the list its first or last one. */
  #indexAt(height: number): number {
    const { tops } = this
    let low = 0
    let high = this.#keys.length - 1
    while (low < high) {
      const middle = (low + high + 1) >>> 1
      if (tops[middle]! <= height) low = middle
      else high = middle - 1
    }
    return low
  }

  /**
   * How far the list must be scrolled for the user to go on seeing what they saw. Some of those rows may have moved
   * by themselves, like a memo that was just edited in a list by edits: the one that moved least counts.
   */
  shiftSince({ keys, tops, seen }: SeenRows): number {
    const places = new Map(this.#keys.map((key, index) => [key, index]))
    let least = Infinity
    for (let index = seen.start; index < seen.end; index++) {
      const place = places.get(keys[index])
      if (place === undefined) continue
      const shift = this.tops[place]! - tops[index]!
      if (Math.abs(shift) < Math.abs(least)) least = shift
    }
    return least === Infinity ? 0 : least
  }
}
