/*
 * Checks where a quote ends inside a message or title, mostly with unbalanced brackets.
 */
import { expect, test } from 'vitest'
import { parseQuoteWireText, stripAgentQuoteTitle } from './quotes'

// A single line-ending bracket closes the quote even at depth 1 (`a[b`); two, at depths 0 and -1,
// give null.
test.each([
  ['[引用: a]\nb', 'a', 'b'],
  ['[引用: a]', 'a', ''],
  ['[引用: x [1]\ny]\r\nb', 'x [1]\ny', 'b'],
  ['[引用: a[b]\nc', 'a[b', 'c'],
  ['[引用: a]\nb]\nc', undefined, undefined],
  ['[引用:  ]\nb', undefined, undefined],
  ['[引用:a]\nb', undefined, undefined],
])('%j quotes %j', (text, quote, body) => {
  const parsed = parseQuoteWireText(text)
  expect([parsed?.quote.text, parsed?.body]).toEqual([quote, body])
})

test('a title goes without its quote', () => {
  const titles = ['[引用：a [1]] b', '[引用: cut off', ' plain ', null]
  // The first title's depth runs 1, 2, 1, 0, leaving `b`.
  expect(titles.map(stripAgentQuoteTitle)).toEqual(['b', '', ' plain ', ''])
})
