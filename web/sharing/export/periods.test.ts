/*
 * Checks that the periods run from newest to oldest and that each ends where the one after it in
 * time begins.
 */
import { expect, test } from 'vitest'
import { periodsOf } from './periods'

const startOf = (day: string) => new Date(`${day}T00:00:00`).getTime() / 1000

test.each([
  ['no memos', {}, []],
  ['too few for two periods', { '2024-03-01': 4, '2024-03-02': 5 }, []],
  [
    'full days',
    { '2024-01-01': 3, '2024-03-02': 6, '2024-03-01': 6, '2024-02-01': 30 },
    ['2024-03-01', '2024-02-01'],
  ],
  ['a day that is none', { 'NaN-NaN-NaN': 10, '2024-03-01': 1 }, ['2024-03-01']],
])('the periods cover all of time without a gap: %s', (_, dayCounts, days) => {
  // With borders Infinity, A, B, -Infinity the expected pairs are [A, Infinity], [B, A] and
  // [-Infinity, B].
  const borders = [Infinity, ...days.map(startOf), -Infinity]
  expect(periodsOf(dayCounts, 10)).toEqual(borders.slice(1).map((from, place) => [from, borders[place]]))
})
