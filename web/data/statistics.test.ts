/*
 * Stores four live memos around a New Year's midnight and a deleted one, then checks the figures
 * of each statistics function against them. The deleted memo must show up in none.
 */
import { expect, test } from 'vitest'
import { memo, openDataLayer } from './testing/dataLayer'

/**
 * Without a zone, a date with a time is read as local, so the expected days hold wherever the test
 * runs.
 */
const at = (text: string) => ({ created_at_long: new Date(text).getTime() / 1000 })
const image = { id: 1, name: 'a.png', type: 'image/png' }

test('statistics count live memos by their local day', async () => {
  const { DBUtil, context } = openDataLayer()
  await context.database.memos.bulkAdd([
    memo('', { ...at('2023-12-31T23:59:59'), files: [image, { ...image, id: 2 }] }),
    memo(`<p>${'x'.repeat(10)}</p>`, { ...at('2023-12-31T08:00:00'), source: 'import' }),
    memo(`<p>#a/b ${'x'.repeat(1045)}</p>`, { ...at('2024-01-01T08:30:00'), source: 'ios' }),
    memo('<p>https://example.com</p>', { ...at('2024-01-01T08:00:00'), source: 'web' }),
    memo('<p>gone</p>', { ...at('2024-01-01T00:00:00'), deleted_at_long: 1 }),
  ])
  const days = { '2023-12-31': 2, '2024-01-01': 2 }
  expect(await DBUtil.getStats()).toEqual({ stats: days, memoCount: 4 })
  expect(await DBUtil.getMemoSubmenuCounts()).toMatchObject({ no_tag: 3, image: 1, link: 1, video: 0 })
  expect(await DBUtil.getMemoCountByYear(2023)).toMatchObject({ count: 2, year: 2023, days: 1, tagCount: 0 })
  // The words are characters of plain text: 5 + 1045 for the tagged memo and 19 for the link make
  // 1069. The tag `a/b` counts as `a` too.
  expect(await DBUtil.getMemoCountByMonth('2024-01-20')).toEqual({
    count: 2,
    memoCountByDay: { '2024-01-01': 2 },
    wordCount: 1069,
    wordCountByDay: { '2024-01-01': 1069 },
    days: 1,
    tagCount: 2,
  })
  // The memo with only images is absent here. Triples are hour, weekday from Sunday as 0, and
  // count.
  expect(await DBUtil.getAllMemos()).toEqual({
    wordCountByRange: { 50: 2, 1100: 1 },
    memoCountByWeekAndHour: [
      [8, 0, 1],
      [8, 1, 2],
    ],
    memoCountBySource: { app: 1, web: 1, wx: 0, api: 0, other: 1 },
    memoCountByType: { text: 2, image: 0, link: 1 },
    memoCountByDayArray: [
      { date: '2023-12-31', count: 1 },
      { date: '2024-01-01', count: 2 },
    ],
  })
  const moment = at('2024-01-01T08:30:00').created_at_long
  // The memo of 08:30 itself is left out: two from the day before and the one of 08:00 remain.
  expect(await DBUtil.getMemoCountBeforeDate(moment)).toBe(3)
})
