import { expect, test } from 'vitest'
import { countUnreadableDates, readImportDate, startsWithDay } from './dates'

test.each([
  ['2024-01-05 07:30:00 pm', '2024-01-05 19:30:00'],
  ['2024-01-05 12:05 AM', '2024-01-05 00:05:00'],
  ['01/02/2024', '2024-01-02 00:00:00'],
  ['13/02/2024 08:00', '2024-02-13 08:00:00'],
  ['2024年1月5日', '2024-01-05 00:00:00'],
  ['20240105 0930', '2024-01-05 09:30:00'],
  [' 2024/1/5 9:05 ', '2024-01-05 09:05:00'],
  ['2024/1/5 下午 3:20', '2024-01-05 15:20:00'],
  ['2024年1月5日上午12:05:09', '2024-01-05 00:05:09'],
  ['2024-01-05T09:30:00.5', '2024-01-05 09:30:00'],
  ['2024-01-05T09:30:00+08:00', Date.parse('2024-01-05T01:30:00Z') / 1000],
  ['2024-02-30', null],
  ['note 1', null],
])('%s is read as %s', (text, date) => expect(readImportDate(text)).toBe(date))

test.each([
  [
    ['13/02/2024 08:00', '03/02/2024, 9:05 pm'],
    ['2024-02-13 08:00:00', '2024-02-03 21:05:00'],
  ],
  [
    ['02/13/2024', '03/02/2024'],
    ['2024-02-13 00:00:00', '2024-03-02 00:00:00'],
  ],
  [
    ['3-2-2024', '25-12-2023 10:00 GMT'],
    ['2024-02-03 00:00:00', Date.parse('2023-12-25T10:00Z') / 1000],
  ],
  [
    ['05.01.2024', '31.12.2023 9:05', '1/2/2024'],
    ['2024-01-05 00:00:00', '2023-12-31 09:05:00', '2024-01-02 00:00:00'],
  ],
  // Whoever wrote both orders gets each date as far as it exists.
  [
    ['13/02/2024', '02/13/2024'],
    ['2024-02-13 00:00:00', '2024-02-13 00:00:00'],
  ],
])('the dates of one file are read in one order: %s', (file, dates) => {
  const isDayFirst = startsWithDay(file)
  expect(file.map((date) => readImportDate(date, { isDayFirst }))).toEqual(dates)
})

test('a date that is missing is no unreadable one', () =>
  expect(countUnreadableDates([undefined, ' ', 'soon', '30.02.2024', '13/13/2024', '1/2/2024'])).toBe(3))
