/*
 * Covers the log from both ends: real files in a temporary folder for rolling, compressing and
 * clearing away, and single formatted lines for the masking of secrets. The last test calls the
 * redaction functions directly, which change records and not text.
 */
import { existsSync, readdirSync, readFileSync, utimesSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { gunzipSync } from 'node:zlib'
import dayjs from 'dayjs'
import { expect, test, vi } from 'vitest'
import { temporaryFolder } from '../testing/temporaryFolder'
import { EnhancedLogger, formatLine, startLogging, stopLogging } from './logging'
import { withoutMemoText, withoutSecrets } from './redaction'

const lineOf = (...data: unknown[]): string => formatLine(new Date(0), 'info', 'message', data)

test('each category has its file, of which each day and each ten megabytes leave a compressed one, ten at most', async () => {
  vi.spyOn(process.stdout, 'write').mockReturnValue(true)
  const folder = temporaryFolder()
  const yesterday = new Date(Date.now() - 24 * 60 * 60 * 1000)
  writeFileSync(join(folder, 'app.log'), 'of yesterday\n')
  utimesSync(join(folder, 'app.log'), yesterday, yesterday)
  // Twelve older files, aged 10 to 21 seconds after 1970, since removal goes by the time of change
  // and not by the name. With yesterday's file there are thirteen, so the three oldest go, and
  // "2020-01-12" is the newest of those.
  for (let day = 10; day < 22; day++) {
    const old = join(folder, `app.2020-01-${day}.log.gz`)
    writeFileSync(old, '')
    utimesSync(old, day, day)
  }
  await startLogging(folder)
  new EnhancedLogger('shortcuts').info('of today')
  // The text alone has the full ten million bytes, and the start of the line takes it past the
  // limit. The tray file is thus rolled by size, and the next line lands in a new one.
  new EnhancedLogger('tray').warn('x'.repeat(10_000_000))
  new EnhancedLogger('tray').info('after it')
  const rolled = (name: string, day: Date) => `${name}.${dayjs(day).format('YYYY-MM-DD')}.log.gz`
  const textOf = (name: string) => {
    const content = readFileSync(join(folder, name))
    return (name.endsWith('.gz') ? gunzipSync(content) : content).toString()
  }
  // Removal runs after the rolling and nothing awaits it, so the count is polled.
  await expect.poll(() => readdirSync(folder).filter((name) => name.startsWith('app.2')).length).toBe(10)
  // Ends the streams, so that buffered lines are on file before they are read.
  await stopLogging()
  expect(textOf('app.log')).toMatch(/^\[.*Z\] \[INFO\] shortcuts - of today\n$/)
  expect(textOf(rolled('app', yesterday))).toBe('of yesterday\n')
  expect(textOf('tray.log')).toContain('after it')
  expect(textOf(rolled('tray', new Date()))).toContain('xxx')
  expect(existsSync(join(folder, 'app.2020-01-12.log.gz'))).toBe(false)
})

// Each capital X is part of a secret, also behind an escaped quote, where a mask that stops at the
// first quote would leave the rest.
test.each([
  ['a record', { access_token: 'XX', refresh_token: 'XX', name: 'Ana' }],
  ['a record as JSON', '{"password":"X\\"X, XX","secret":"","access_token": "XX"}'],
  ['JSON inside JSON', JSON.stringify({ body: JSON.stringify({ refresh_token: 'XX', password: 'X"X' }) })],
  ['an address', 'kovra://./index.html?token=XX&refresh_token=XX#/mine'],
  ['a header', 'Authorization: Bearer XX.XX-X|X'],
  ['a signed address', 'https://files/a.webp?Expires=1&Signature=XX%2FX'],
  ['an error', new Error('refused, token: XX')],
])('a secret in %s never reaches a file', (_, value) => {
  const line = lineOf('appUser', value)
  expect(line).not.toContain('X')
  expect(line).toContain('***')
})

test('what is no secret stays readable, however deep it lies', () => {
  let record: Record<string, unknown> = { found: 'at the bottom' }
  // Fifty levels stay within the depth of 100 that the formatter allows; by default, Node's
  // inspect would cut them off after a few.
  for (let depth = 0; depth < 50; depth++) record = { record }
  expect(lineOf(record)).toContain('at the bottom')
  expect(lineOf('tokens are renewed: access_expires_at', { access_expires_at: 5 })).not.toContain('***')
})

test('the text of a memo becomes a star, an empty one stays', () => {
  expect(
    withoutMemoText({ id: 1, memo: { content: '<p>secret</p>', slug: 'a' }, list: [{ content: '' }] }),
  ).toEqual({
    id: 1,
    memo: { content: '*', slug: 'a' },
    list: [{ content: '' }],
  })
  // Here the keys go altogether instead of being masked, "has_password" too, though it holds only
  // a number.
  expect(withoutSecrets({ id: 7, access_token: 'x', refreshToken: 'y', has_password: 1 })).toEqual({ id: 7 })
})
