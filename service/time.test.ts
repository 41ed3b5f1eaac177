/*
 * Checks the zone clock in both directions, at the seconds around clock changes and midnights and
 * in a zone with a half-hour offset.
 */
import { expect, test } from 'vitest'
import { zoneClock } from './time'

const seconds = (text: string) => Date.parse(text) / 1000

test.each([
  ['America/New_York', '2025-03-09T06:59:59Z', '2025-03-09 01:59:59'],
  ['America/New_York', '2025-03-09T07:00:00Z', '2025-03-09 03:00:00'],
  ['America/New_York', '2025-11-02T05:30:00Z', '2025-11-02 01:30:00'],
  ['America/New_York', '2025-11-03T04:59:59Z', '2025-11-02 23:59:59'],
  ['America/St_Johns', '2025-01-01T03:29:59Z', '2024-12-31 23:59:59'],
  ['Asia/Shanghai', '2024-12-31T16:00:00Z', '2025-01-01 00:00:00'],
  ['UTC', '2025-06-01T12:00:00Z', '2025-06-01 12:00:00'],
])('in %s, %s is %s', (zone, moment, text) => {
  expect(zoneClock(zone).textOf(seconds(moment))).toBe(text)
  expect(zoneClock(zone).momentOf(text)).toBe(seconds(moment))
})

// Neither offset fits 02:30, so that of the day before, -300 minutes, is taken: 07:30 UTC, which
// reads as 03:30.
test('a time that the clocks skipped counts as the hour after', () => {
  expect(zoneClock('America/New_York').momentOf('2025-03-09 02:30')).toBe(seconds('2025-03-09T07:30:00Z'))
})
