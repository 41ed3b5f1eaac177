/*
 * Checks that servicePath escapes slashes and question marks in an inserted id.
 */
import { expect, test } from 'vitest'
import { servicePath } from './addresses'

test('an id from outside cannot lead to another endpoint', () => {
  expect(servicePath`/memo/${'../user/me?x='}/versions`).toBe('/memo/..%2Fuser%2Fme%3Fx%3D/versions')
})
