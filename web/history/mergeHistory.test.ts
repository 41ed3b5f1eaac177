import { expect, test } from 'vitest'
import { formatTime, mergeHistory } from './mergeHistory'

const version = (old_value: string, seconds: number) => ({
  id: old_value,
  old_value,
  timestamp: seconds * 1000,
  isNet: true,
})
const state = (content: string, seconds: number, isReplaced?: true) => ({
  slug: 'a',
  content,
  timestamp: seconds * 1000,
  isReplaced,
})

test.each([
  ['the service wins its minute', [version('net', 5)], [state('a', 1), state('b', 50)], ['net']],
  ['each minute keeps its last state', [], [state('a', 1), state('b', 50), state('c', 61)], ['c', 'b']],
  [
    'a replaced text is never hidden',
    [version('net', 5)],
    [state('a', 6, true), state('b', 7, true)],
    ['b', 'a', 'net'],
  ],
  ['nor shown twice', [version('net', 5)], [state('net', 90, true)], ['net']],
])('%s', (_, versions, states, texts) => {
  expect(mergeHistory(versions, states).map(({ old_value }) => old_value)).toEqual(texts)
})

test('days are counted by the calendar', () => {
  const now = new Date(2025, 5, 18, 0, 10).getTime()
  const shown = (day: number) =>
    formatTime(
      new Date(2025, 5, day, 23, 5, 7).getTime(),
      now,
      (key, { days }) => `${key.split('.')[2]} ${days}`,
    )
  expect([17, 15, 11].map(shown)).toEqual(['yesterday 1', 'daysAgo 3', '2025-06-11 23:05:07'])
})
