/*
 * Checks that a time is cut from a reminder's title only at its end and behind other words.
 */
import { expect, test } from 'vitest'
import { cronSessionTitle } from './inboxRows'

test.each([
  ['Water 2025-03-04 08:00', 'Water'],
  ['Water  2025-03-04T08:00:30.5+08:00 ', 'Water'],
  ['2025-03-04 08:00', '2025-03-04 08:00'],
  ['Meet 2025-03-04 08:00 at home', 'Meet 2025-03-04 08:00 at home'],
])('the reminder "%s" is listed as "%s"', (title, listed) => {
  expect(cronSessionTitle({ title })).toBe(listed)
})
