import { expect, test } from 'vitest'
import { withEdited } from './withEdited'

test.each([
  ['abcd', 'abd', 'c', 'abcd'],
  ['abcd', 'xd', 'bc', 'bcxd'],
  ['abcd', 'dca', 'b', 'bdca'],
  ['abcd', 'cabd', 'c', 'abcd'],
  ['abcd', 'xbaycd', 'b', 'xabycd'],
  ['abcd', 'ab', '', 'ab'],
  ['abcd', '', 'd', 'd'],
])('%s becomes %s while %s is edited: %s', (before, now, edited, rows) => {
  expect(withEdited([...before], [...now], (row) => row, new Set(edited)).join('')).toBe(rows)
})
