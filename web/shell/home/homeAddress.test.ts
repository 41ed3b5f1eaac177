/*
 * Checks that the filters of the home page survive the way from the address into the store's
 * fields and back, and which parameters are dropped on it.
 */
import { expect, test, vi } from 'vitest'
import { filtersOfQuery, queryOfFilters, settledQuery } from './homeAddress'

vi.mock('../sheets', () => ({ openSheet: vi.fn() }))

test.each([
  ['a tag', { tag: 'work/plan b' }],
  ['a pinned tag on one day', { tag: 'work', pin: '1', start_date: '2025-03-01', end_date: '2025-03-01' }],
  ['a search', { source: 'search', query: 'a&b=c' }],
  ['memos with pictures', { type: 'image' }],
  ['all memos', {}],
])('%s is found in the address again', (_, query) => {
  expect(queryOfFilters(filtersOfQuery(query), {})).toEqual(query)
})

test('what opens over the page filters nothing, and the frame of the phone app stays', () => {
  const query = { source: 'account', memo_id: 'M1', tag: ['a', 'b'], hide_menu: '1' }
  // Of a repeated parameter the last value counts, and "account" is no main source.
  expect(queryOfFilters(filtersOfQuery(query), query)).toEqual({ tag: 'b', hide_menu: '1' })
})

test.each([
  [
    { source: 'notify', date: '20250301', memo_id: 'M1', token: 't' },
    { source: 'notify', date: '20250301' },
  ],
  [{ source: 'account', tab: 'x' }, {}],
])('a view keeps its own parameters, and nothing else does: %o', (query, settled) => {
  // `date` stays because the address and the filters name the same source. "account" becomes null
  // as a filter, so its `tab` goes too.
  expect(settledQuery(filtersOfQuery(query), query)).toEqual(settled)
})
