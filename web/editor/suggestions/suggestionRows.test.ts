import { expect, test } from 'vitest'
import { matchingTags } from './suggestionRows'

test.each([
  ['wo', 'work/weekly life/world network wo+'],
  ['WORK', 'work/weekly network WORK+'],
  ['life/World', 'life/world'],
  [' ', ''],
])('tags for %j', (query, expected) => {
  const found = matchingTags(['network', 'work/weekly', 'life/world'], query)
  expect(found.map(({ name, isNew }) => name + (isNew ? '+' : '')).join(' ')).toBe(expected)
})
