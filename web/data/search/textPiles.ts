/**
 * The texts of all memos, side by side in long strings. One look through a long string takes a fraction of
 * the time that as many short ones take, and the memory holds little besides the texts themselves.
 *
 * New and changed texts lie loose until there are enough of them for another string. Texts with only Latin
 * letters are kept apart from the others: one Chinese character makes a whole string take twice its memory.
 */
const TEXTS_IN_PILE = 256

/** Stands between two texts. No word holds it. */
const GAP = '\0'

interface Pile {
  text: string
  /** By place; 0 where the text is gone. */
  ids: number[]
  /** Where each text begins, and last where another one would. */
  starts: number[]
  gone: number
}

const isLatin = (text: string): boolean => !/[^\0-\xff]/.test(text)

export class TextPiles {
  readonly #loose = { latin: new Map<number, string>(), other: new Map<number, string>() }
  readonly #piles = new Set<Pile>()
  readonly #pileOf = new Map<number, Pile>()

  put(id: number, text: string): void {
    this.remove(id)
    const loose = isLatin(text) ? this.#loose.latin : this.#loose.other
    loose.set(id, text)
    if (loose.size >= TEXTS_IN_PILE) this.#pileUp(loose)
  }

  remove(id: number): void {
    if (this.#loose.latin.delete(id) || this.#loose.other.delete(id)) return
    const pile = this.#pileOf.get(id)
    if (!pile) return
    this.#pileOf.delete(id)
    pile.ids[pile.ids.indexOf(id)] = 0
    if (++pile.gone > TEXTS_IN_PILE / 2) this.#takeApart(pile)
  }

  /** The ids of the texts that hold a word. */
  find(word: string): Set<number> {
    const found = new Set<number>()
    for (const loose of Object.values(this.#loose))
      for (const [id, text] of loose) if (text.includes(word)) found.add(id)
    for (const { text, ids, starts } of this.#piles) {
      let place = 0
      for (let hit = text.indexOf(word); hit >= 0; hit = text.indexOf(word, starts[place])) {
        while (starts[place + 1]! <= hit) place++
        const id = ids[place++]
        if (id) found.add(id)
      }
    }
    return found
  }

  #pileUp(loose: Map<number, string>): void {
    const pile: Pile = {
      text: [...loose.values(), ''].join(GAP),
      ids: [...loose.keys()],
      starts: [0],
      gone: 0,
    }
    for (const [id, text] of loose) {
      pile.starts.push(pile.starts.at(-1)! + text.length + GAP.length)
      this.#pileOf.set(id, pile)
    }
    this.#piles.add(pile)
    loose.clear()
  }

  #takeApart(pile: Pile): void {
    this.#piles.delete(pile)
    pile.ids.forEach((id, place) => {
      if (!id) return
      this.#pileOf.delete(id)
      this.put(id, pile.text.slice(pile.starts[place], pile.starts[place + 1]! - GAP.length))
    })
  }
}
