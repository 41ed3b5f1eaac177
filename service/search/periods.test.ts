/*
 * Tries English and Chinese phrases against a fixed today, Wednesday 2025-01-15.
 */
import { expect, test } from 'vitest'
import { periodIn } from './periods'

test.each([
  ['What did I read last month?', ['2024-12-01', '2025-01-01']],
  ['去年读了什么', ['2024-01-01', '2025-01-01']],
  ['上周', ['2025-01-06', '2025-01-13']],
  ['the past 3 days', ['2025-01-12', '2025-01-16']],
  ['最近2个月', ['2024-11-15', '2025-01-16']],
  ['2023年12月', ['2023-12-01', '2024-01-01']],
  ['the last word of 1984', undefined],
])('"%s" names its days', (question, days) => {
  // `?.` turns the null for no period into the undefined of the last row.
  expect(periodIn(question, '2025-01-15')?.days).toEqual(days)
})
