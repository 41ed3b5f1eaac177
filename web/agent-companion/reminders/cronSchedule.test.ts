/*
 * Pins down how cron texts are read and built, how a single run is worded, and which single runs
 * leave the list. The first two tests are tables in which each row is a case of its own. Reading
 * is compared loosely, so a row names just the fields that matter to it, while building is
 * compared exactly.
 */
import { expect, test } from 'vitest'
import {
  buildScheduleExpr,
  buildWeekdayListExpr,
  describeSchedule,
  dropPastOnceTasks,
  parseScheduleExpr,
} from './cronSchedule'

test.each([
  ['', { kind: 'custom', raw: '' }],
  ['0 9 * *', { kind: 'custom' }],
  ['60 9 * * *', { kind: 'custom' }],
  ['05 09 * * *', { kind: 'daily', time: '09:05' }],
  ['0 9 * * 7', { kind: 'weekly', weekday: '0', weekdayKey: 'sunday' }],
  ['0 9 * * 1-5', { kind: 'weekdays' }],
  ['0 9 * * 5,1,7', { kind: 'weekly-list', weekdays: ['5', '1', '0'] }],
  ['0 9 * * 0,7', { kind: 'custom', time: '09:00' }],
  ['30 8 05 * *', { kind: 'monthly', monthDay: '5', time: '08:30' }],
  ['30 8 32 * *', { kind: 'custom', time: '08:30' }],
  ['30 8 15 6 *', { kind: 'custom', time: '08:30' }],
])('"%s" is read', (text, schedule) => expect(parseScheduleExpr(text)).toMatchObject(schedule))

// The builders run while the table is made, so one that throws would stop the whole file and not
// fail a single row.
test.each([
  [buildScheduleExpr('daily', '09:05'), '5 9 * * *'],
  [buildScheduleExpr('daily', '9:00'), ''],
  [buildScheduleExpr('weekly', '09:00', { weekday: 7 }), ''],
  [buildScheduleExpr('monthly', '09:00', { monthDay: '31' }), '0 9 31 * *'],
  [buildScheduleExpr('monthly', '09:00'), ''],
  [buildWeekdayListExpr(['7', '0', '1'], '22:00'), '0 22 * * 1,0'],
  [buildWeekdayListExpr([0, 1, 2, 3, 4, 5, 6], '22:00'), '0 22 * * *'],
  [buildWeekdayListExpr(['8'], '22:00'), ''],
])('building gives "%s"', (built, expected) => expect(built).toBe(expected))

const once = (schedule_expr: string) => ({ id: 1, schedule_type: 'once', schedule_expr })

test('a single run is told in local time, or as it stands', () => {
  const describe = (text: string) => describeSchedule(once(text), (_key, values) => String(values?.time))
  // Made from local parts, where month 2 is March, so the expected text doesn't depend on the
  // machine's zone.
  expect(describe(new Date(2031, 2, 4, 8, 15).toISOString())).toBe('2031-03-04 08:15')
  expect(describe('soon 5')).toBe('soon 5')
})

test('only single runs that are surely past leave the list', () => {
  // The first is long past but has a space in place of the T, so it isn't sure enough to drop.
  const kept = [
    once('2001-01-01 09:00'),
    once('2999-01-01T09:00+08:00'),
    { id: 2, schedule_expr: '0 9 * * *' },
  ]
  expect(dropPastOnceTasks([once('2001-01-01T09:00:00Z'), ...kept])).toEqual(kept)
})
