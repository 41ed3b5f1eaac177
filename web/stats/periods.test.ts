import { expect, test } from 'vitest'
import { calendarLevel, datesOf, formatValue, leadingBlanks, monthsOf, yearsSince } from './periods'

const NOW = new Date(2026, 2, 15).getTime()

test.each([
  ['2026-03', 6, 31],
  ['2026-06', 0, 30],
  ['2024-02', 3, 29],
])('%s begins after %i blanks and has %i days', (month, blanks, days) => {
  expect([leadingBlanks(month), datesOf(month).length]).toEqual([blanks, days])
})

test('months and years run back from today', () => {
  expect(monthsOf('2026', NOW)).toEqual(['2026-03', '2026-02', '2026-01'])
  expect(monthsOf('2023', NOW)).toHaveLength(12)
  expect(yearsSince('2024-12-31 23:59:59', NOW)).toEqual(['2026', '2025', '2024'])
  for (const date of [undefined, '2030-01-01', 'soon']) expect(yearsSince(date, NOW)).toEqual(['2026'])
})

test('levels and short figures change at their bounds', () => {
  expect([0, 5, 6, 9, 10].map(calendarLevel)).toEqual([
    'empty-cell',
    'light_green',
    'green',
    'green',
    'dark_green',
  ])
  expect([999, 1000, 12345].map(formatValue)).toEqual(['999', '1.0K', '12.3K'])
})
