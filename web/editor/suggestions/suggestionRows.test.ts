/*
 * Checks the order in which tags are offered, and where a row's text is cut so that the hit stays
 * visible.
 */
import { expect, test } from 'vitest'
import { markWords } from '@web/services/text'
import { fromFirstHit, matchingTags } from './suggestionRows'

// "network" holds "wo" only in its middle, so it follows both others; "+" marks a new tag.
test.each([
  ['wo', 'work/weekly life/world network wo+'],
  ['WORK', 'work/weekly network WORK+'],
  ['life/World', 'life/world'],
  [' ', ''],
])('tags for %j', (query, expected) => {
  const found = matchingTags(['network', 'work/weekly', 'life/world'], query)
  expect(found.map(({ name, isNew }) => name + (isNew ? '+' : '')).join(' ')).toBe(expected)
})

// Only a lead of over 8 characters is cut, to its last 8.
test.each([
  ['a long way before the tea is ready', 'tea', '…ore the tea is ready'],
  ['the tea is ready', 'tea', 'the tea is ready'],
  ['tea at last', 'tea', 'tea at last'],
  ['the same words as ever', '', 'the same words as ever'],
])('a row of %j shows %j', (text, query, shown) =>
  expect(
    fromFirstHit(markWords(text, [query]))
      .map((part) => part.text)
      .join(''),
  ).toBe(shown),
)
