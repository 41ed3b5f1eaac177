import { expect, test } from 'vitest'
import { formatLine } from './logging'
import { withoutMemoText, withoutSecrets } from './redaction'

const lineOf = (...data: unknown[]): string =>
  formatLine({
    startTime: new Date(0),
    level: { levelStr: 'INFO' },
    categoryName: 'message',
    data,
  } as Parameters<typeof formatLine>[0])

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
  expect(withoutSecrets({ id: 7, access_token: 'x', refreshToken: 'y', has_password: 1 })).toEqual({ id: 7 })
})
