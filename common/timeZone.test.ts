import { afterAll, expect, test } from 'vitest'
import { nameTimeZone } from './timeZone'

const original = process.env.TZ
afterAll(() => void (process.env.TZ = original))

test.each([
  [':/etc/localtime', undefined],
  ['CST-8', 'Etc/GMT-8'],
  ['GMT+3', 'Etc/GMT+3'],
  ['', 'Etc/GMT+0'],
  [':Europe/Berlin', ':Europe/Berlin'],
])('the time zone "%s" is called %s', (given, name) => {
  process.env.TZ = given
  nameTimeZone()
  expect(process.env.TZ).toBe(name)
})
