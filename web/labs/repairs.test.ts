import { expect, test } from 'vitest'
import { decodeQuoteEntities, reportQuoteEntities } from './clean/quoteEntities'
import { fuzzyScore } from './demos/fuzzyScore'

test('quote entities are decoded in the text, and left alone inside a tag', () => {
  const content = '<a title="&quot;">&amp;quot;hi&QUOT; &#039;&#39;</a>'
  expect(decodeQuoteEntities(content)).toBe(`<a title="&quot;">"hi" ''</a>`)
  expect(reportQuoteEntities(content).map(({ entity, count }) => entity + count)).toEqual([
    '&amp;quot;1',
    '&quot;1',
    '&#39;2',
  ])
})

test('a typing error costs its share of the query', () => {
  expect(['rose', 'rosa', 'xxxx'].map((query) => fuzzyScore(query, 'red roses'))).toEqual([0, 0.25, 1])
})
