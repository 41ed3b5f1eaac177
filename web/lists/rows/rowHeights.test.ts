/*
 * Checks the arithmetic of `RowHeights` without a page: heights are measured by hand, and tests
 * compare the row ranges, scroll shifts and tops that follow from them.
 */
import { expect, test } from 'vitest'
import { RowHeights } from './rowHeights'

/** Rows of 100 px, but for those given. */
function list(keys: string, known: Record<string, number> = {}) {
  const heights = new RowHeights()
  heights.setRows([...keys], { start: 0, end: 0 })
  for (const key of keys) heights.measure(key, known[key] ?? 100)
  return heights
}

test('the rows between two heights are those that can be seen there', () => {
  const heights = list('abcd', { b: 300 })
  // The tops are 0, 100, 400, 500 and 600, so 399 still falls in "b" and 450 in "c".
  expect(heights.between(0, 90)).toEqual({ start: 0, end: 1 })
  expect(heights.between(399, 450)).toEqual({ start: 1, end: 3 })
  expect(heights.between(-50, 9000)).toEqual({ start: 0, end: 4 })
  expect(list('').between(0, 100)).toEqual({ start: 0, end: 0 })
})

// In "cabd" the row "c" goes from 200 to 0 while "d" stays at 300, so the smaller move, 0, counts.
test.each([
  ['a new row above', 'xabcd', 100],
  ['a row gone above', 'bcd', -100],
  ['a new row among those that are seen', 'abcxd', 0],
  ['a seen row that moved to the top by itself', 'cabd', 0],
  ['the first seen row gone', 'abd', -100],
  ['other rows altogether', 'xyz', 0],
])('%s moves the list by as much as the user needs to go on reading', (_, keys, shift) => {
  // "c" and "d" are seen.
  expect(list('abcd').setRows([...keys], { start: 2, end: 4 })).toBe(shift)
})

test('a row keeps the height that was guessed until it is drawn', () => {
  const heights = list('ab', { a: 100, b: 200 })
  heights.setRows([...'abc'], { start: 0, end: 2 })
  heights.measure('a', 900)
  // "c" got the average (100 + 200) / 2 = 150, and measuring "a" at 900 leaves that guess alone.
  expect([...heights.tops]).toEqual([0, 900, 1100, 1250])
})
