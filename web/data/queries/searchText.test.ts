import { expect, test } from 'vitest'
import { hasWords, searchText, searchWords } from './searchText'

test.each([
  ['istanbul', 'İstanbul'],
  ['İSTANBUL', 'istanbul'],
  ['ışık', 'IŞIK'],
  ['IŞIK', 'ışık'],
])('"%s" finds "%s"', (search, content) => {
  expect(hasWords(searchText(content), searchWords(search))).toBe(true)
})
