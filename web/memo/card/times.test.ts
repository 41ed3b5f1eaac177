import { expect, test } from 'vitest'
import { displayedUpdatedAt, formatMemoRelativeTime, type Translate } from './times'

const now = new Date(2025, 5, 18, 9, 30).getTime()
const t: Translate = (key, values) =>
  `${key.replace(/.*Updated|.*updated/, '')} ${Object.values(values ?? {}).join(' ')}`

test.each([
  ['2025-06-17 10:00:00', '10:00', '10:00'],
  ['2025-06-16 23:00:00', 'Yesterday 23:00', 'Yesterday 23:00'],
  ['2025-06-13 08:05:00', 'DaysAgo 5 08:05', 'DaysAgo 5 08:05'],
  ['2025-01-02 08:05:00', '01-02 08:05', 'Jan 02, 08:05'],
  ['2024-12-31 08:05:00', '2024-12-31', 'Dec 31, 2024'],
  ['2025-06-25 08:05:00', '06-25 08:05', 'Jun 25, 08:05'],
  [undefined, '', ''],
])('a change at %s', (time, chinese, english) => {
  expect(formatMemoRelativeTime(time, now, t, true)).toBe(chinese)
  expect(formatMemoRelativeTime(time, now, t, false)).toBe(english)
})

test('a change made here counts before the service has it', () => {
  const memo = {
    slug: 'a',
    content: '',
    tags: [],
    created_at: '',
    created_at_long: 1,
    deleted_at_long: 0,
    pin: 0,
  }
  const times = { updated_at: 'there', updated_at_long: 5, local_updated_at: 'here' }
  expect(displayedUpdatedAt({ ...memo, ...times, local_updated_at_long: 6 })).toBe('here')
  expect(displayedUpdatedAt({ ...memo, ...times, local_updated_at_long: 5 })).toBe('there')
  expect(displayedUpdatedAt({ ...memo, ...times })).toBe('there')
})
