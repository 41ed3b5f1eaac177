/*
 * Checks both functions on lists whose rows are single letters, each letter being its own key.
 */
import { expect, test } from 'vitest'
import { changedSides, keepWritten } from './keepWritten'

const itself = (row: string) => row

// In the third case b goes back to the front of dca, and a, once before it, now follows it.
test.each([
  ['abcd', 'abd', 'c', 'abcd', ''],
  ['abcd', 'xd', 'bc', 'bcxd', ''],
  ['abcd', 'dca', 'b', 'bdca', 'a'],
  ['abcd', 'cabd', 'c', 'abcd', ''],
  ['abcd', 'xbaycd', 'b', 'xabycd', ''],
  ['abcde', 'eabcd', 'b', 'eabcd', 'e'],
  ['abcd', 'ab', '', 'ab', ''],
  ['abcd', '', 'd', 'd', ''],
])('%s becomes %s while somebody writes in %s: %s', (before, now, written, rows, moved) => {
  const keys = new Set(written)
  const kept = keepWritten([...before], [...now], itself, keys)
  expect(kept.join('')).toBe(rows)
  expect(changedSides([...before], kept, itself, keys).join('')).toBe(moved)
})
