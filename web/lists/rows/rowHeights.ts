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

export class RowHeights {
  #keys: readonly unknown[] = []
  #places = new Map<unknown, number>()
  #heights = new Float64Array(0)
  /** The top of each row, and the end of the last one; null when they are to be counted anew. */
  #tops: Float64Array | null = null

  get keys(): readonly unknown[] {
    return this.#keys
  }

  /** One more than there are rows. */
  get tops(): Float64Array {
    if (this.#tops) return this.#tops
    const tops = new Float64Array(this.#heights.length + 1)
    this.#heights.forEach((height, index) => (tops[index + 1] = tops[index]! + height))
    return (this.#tops = tops)
  }

  get total(): number {
    return this.tops.at(-1)!
  }

  /** -1 when there is no such row. */
  placeOf(key: unknown): number {
    return this.#places.get(key) ?? -1
  }

  /**
   * Answers how far the list must be scrolled for the user to go on seeing the rows that they saw. Some of these may
   * have moved by themselves, like a memo that was just edited in a list by edits: the one that moved least counts.
   */
  setRows(keys: readonly unknown[], seen: RowRange): number {
    const former = { keys: this.#keys, places: this.#places, heights: this.#heights, tops: this.tops }
    const guess = former.keys.length ? this.total / former.keys.length : FIRST_GUESS
    this.#keys = keys
    this.#heights = Float64Array.from(keys, (key) => former.heights[former.places.get(key) ?? -1] ?? guess)
    this.#places = new Map(keys.map((key, index) => [key, index]))
    this.#tops = null

    let least = Infinity
    for (let index = seen.start; index < seen.end; index++) {
      const place = this.placeOf(former.keys[index])
      const shift = place < 0 ? Infinity : this.tops[place]! - former.tops[index]!
      if (Math.abs(shift) < Math.abs(least)) least = shift
    }
    return least === Infinity ? 0 : least
  }

  /** Answers by how much the row is higher than was known. */
  measure(key: unknown, height: number): number {
    const place = this.placeOf(key)
    const difference = place < 0 ? 0 : height - this.#heights[place]!
    if (!difference) return 0
    this.#heights[place] = height
    this.#tops = null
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
}
