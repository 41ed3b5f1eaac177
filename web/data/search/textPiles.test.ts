/*
 * Puts and removes texts in 6000 pseudo-random steps, mirrors them in a plain `Map`, and compares
 * both searches word by word.
 */
import { expect, test } from 'vitest'
import { TextPiles } from './textPiles'

test('finds what a plain look through all texts finds, whatever came, changed and went', () => {
  let seed = 3
  // The fixed seed repeats the same steps on every run. Products stay below 2^53, so they are
  // exact.
  const below = (end: number) => (seed = (seed * 16807) % 2147483647) % end
  const texts = new Map<number, string>()
  const piles = new TextPiles()
  for (let step = 0; step < 6000; step++) {
    const id = 1 + below(1500)
    // Two of three outcomes are nonzero, so puts outnumber removals.
    if (below(3)) {
      const letters = below(2) ? 'abc ' : 'ab会议'
      const text = Array.from({ length: below(9) }, () => letters[below(letters.length)]).join('')
      texts.set(id, text)
      piles.put(id, text)
    } else {
      texts.delete(id)
      piles.remove(id)
    }
  }
  for (const word of ['a', 'ab', 'abc', '会议', 'c a', 'zz']) {
    const expected = [...texts].filter(([, text]) => text.includes(word)).map(([id]) => id)
    expect([...piles.find(word)].sort((a, b) => a - b)).toEqual(expected.sort((a, b) => a - b))
  }
})
