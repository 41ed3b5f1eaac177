/*
 * Runs a table of answers to a sign-in through `stepAfterSignIn` and checks the step that follows
 * from each. The rows are matched with `toMatchObject`, so a property that a row leaves out, such
 * as `message` or `field`, is not checked there.
 */
import { expect, test } from 'vitest'
import type { Outcome } from '@web/services'
import { stepAfterSignIn, type SignInData } from './signInAnswer'

/**
 * Without `data` the refusal carries null, so `refused(-41)` is a security check with no challenge
 * to show and ends as a complaint.
 */
const refused = (code: number, data: unknown = null) =>
  ({ kind: 'refused', code, message: 'no', data }) as const
const done = (data: unknown) => ({ kind: 'done', message: 'ok', data }) as Outcome<SignInData | null>
const challenge = { challenge_id: 'c1' }

test.each<[string, Outcome<SignInData | null>, object]>([
  ['tokens open the client', done({ auth: { access_token: 't' } }), { kind: 'enter' }],
  ['so does a user with a token', done({ id: 1, access_token: '1|t' }), { kind: 'enter' }],
  ['a user without one does not', done({ id: 1 }), { kind: 'complain', field: null, message: 'ok' }],
  ['nor does nothing', done(null), { kind: 'complain' }],
  ['a wrong captcha', refused(-40), { kind: 'complain', field: 'captcha_code', message: 'no' }],
  ['a new place', refused(-41, challenge), { kind: 'verify', challenge }],
  ['a new place without a challenge', refused(-41), { kind: 'complain' }],
  ['any other refusal', refused(-1), { kind: 'complain', field: 'password', message: 'no' }],
  [
    'no answer',
    { kind: 'failed', reason: 'timeout', message: 'late' },
    { kind: 'complain', field: null, message: 'late' },
  ],
])('after signing in: %s', (_, outcome, step) => {
  // `toMatchObject` lets the `enter` rows leave out the `data` that the step also carries.
  expect(stepAfterSignIn(outcome)).toMatchObject(step)
})
