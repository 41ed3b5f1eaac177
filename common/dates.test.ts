/*
 * Runs the date functions in several time zones by setting TZ, with a fixed `now` so that results
 * don't depend on the day of the test. Offsets with part hours, ahead of UTC and behind it, are
 * covered.
 */
import { afterAll, beforeAll, describe, expect, test } from 'vitest'
import * as dates from './dates'

const original = process.env.TZ
afterAll(() => void (process.env.TZ = original))

describe.each([
  ['Asia/Shanghai', '8:0', 480],
  ['Asia/Kathmandu', '5:45', 345],
  ['America/St_Johns', '-3:30', -210],
  ['UTC', '0:0', 0],
])('in %s', (zone, tz, minutes) => {
  const now = Date.parse('2026-01-15T12:00:00Z')
  // The zone is set in a hook because the bodies of all describe blocks run before the first test
  // does.
  beforeAll(() => void (process.env.TZ = zone))

  test('the offset is told as the service reads it', () => {
    expect(dates.getTz(now)).toBe(tz)
    expect(dates.getTzHour(now)).toBe(minutes)
  })

  test('text and seconds turn into one another', () => {
    const text = '2026-01-31 09:05:07'
    const seconds = dates.formatDateStringToSeconds(text, now)
    expect(dates.formatSecondsToDateString(seconds, now)).toBe(text)
    expect(dates.formatDateToLong(text)).toBe(seconds)
    expect(dates.formatDateStringToHour(text)).toBe('9')
  })
})

test('a summer text is read at the offset of today, as the service wrote it', () => {
  process.env.TZ = 'Europe/Berlin'
  const winter = Date.parse('2026-01-15T12:00:00Z')
  // Ten o'clock in Berlin's summer is 08:00 UTC, but at January's offset of one hour the text
  // reads as 09:00 UTC.
  expect(dates.formatDateStringToSeconds('2025-07-01 10:00:00', winter)).toBe(
    Date.parse('2025-07-01T09:00:00Z') / 1000,
  )
})

test('months end where the calendar ends them', () => {
  // Built and read back in local time, so the expected texts hold in any zone.
  const endOfMarch = new Date(2026, 2, 31, 12).getTime()
  expect(dates.formatSecondsToDateString(dates.monthAgoLong(1, endOfMarch), 0)).toBe('2026-02-28 12:00:00')
  expect(dates.getLastDayOfMonth('2024-02-10')).toBe('2024-02-29 23:59:59')
  expect(dates.formatSecondsToDateString(dates.yearEndLong(2024), 0)).toBe('2024-12-31 23:59:59')
  expect(dates.formatSecondsToDateString(undefined, endOfMarch)).toBe('2026-03-31 12:00:00')
})
