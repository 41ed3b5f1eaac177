import { expect, test } from 'vitest'
import { filterOfScope, normalizeScope, resolveDateRange } from './scope'

test.each([
  ['this_week', '2024-03-10', '2024-03-04', '2024-03-10'],
  ['last_week', '2024-03-11', '2024-03-04', '2024-03-10'],
  ['week', '2025-01-01', '2024-12-30', '2025-01-05'],
  ['last_month', '2024-03-31', '2024-02-01', '2024-02-29'],
  ['last_month', '2024-01-15', '2023-12-01', '2023-12-31'],
  ['recent_30_days', '2024-03-01', '2024-02-01', '2024-03-01'],
  ['last7Days', '2024-03-10', '2024-03-04', '2024-03-10'],
  ['yesterday', '2024-03-01', '2024-02-29', '2024-02-29'],
  ['someday', '2024-03-01', null, null],
])('%s on %s', (range, today, startDate, endDate) => {
  expect(resolveDateRange(range, today)).toEqual({ startDate, endDate })
})

test('a scope keeps only what its ranges use', () => {
  const form = { date_range: 'today', tag_range: 'all', tags: ['a'], start_date: '2024-01-01' }
  expect(normalizeScope(form)).toEqual({ date_range: 'today', tag_range: 'all', tags: [] })
  const older = { date_range: 'custom', tag_range: 'contain', tags: ['a', ''], startDate: '2024-01-01' }
  expect(JSON.stringify(normalizeScope(older))).toBe(
    '{"date_range":"custom","tag_range":"include","tags":["a"],"start_date":"2024-01-01","end_date":""}',
  )
})

test.each([{ start_date: '2024-01-01' }, { start_date: 'soon', end_date: '2024-01-01' }])(
  'a custom range that lacks a day is undated',
  (days) => {
    const filter = filterOfScope({ date_range: 'custom', ...days }, '2024-03-01')
    expect(filter).toMatchObject({ start_date: null, end_date: null })
  },
)
