import { expect, test } from 'vitest'
import { hasWords, searchText, searchWords } from './searchText'

test.each([
  ['istanbul', 'İstanbul'],
  ['İSTANBUL', 'istanbul'],
  ['ışık', 'IŞIK'],
  ['IŞIK', 'ışık'],
  ['Frühstück', 'Fru\u0308hstu\u0308ck'],
  ['한글', '한글'.normalize('NFD')],
])('"%s" finds "%s"', (search, content) => {
  expect(hasWords(searchText(content), searchWords(search))).toBe(true)
})
