import { expect, test } from 'vitest'
import { decideRoute } from './guard'

const route = (name: string, requireAuth = false) => ({
  name,
  meta: { requireAuth },
  fullPath: `/${name}?x=1`,
})

test.each([
  ['a visitor reads an open page', route('register'), false, { kind: 'enter' }],
  [
    'a visitor is sent to sign in, and back',
    route('mine', true),
    false,
    { kind: 'sign-in', returnTo: '/mine?x=1' },
  ],
  ['a user has no need to sign in', route('login'), true, { kind: 'redirect', to: { name: 'mine' } }],
  ['a user goes where they like', route('mine', true), true, { kind: 'enter' }],
  ['a small window opens without a session', route('tray'), false, { kind: 'enter' }],
])('%s', (_, to, isSignedIn, decision) => expect(decideRoute(to, isSignedIn)).toEqual(decision))
