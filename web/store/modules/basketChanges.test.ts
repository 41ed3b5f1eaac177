/*
 * Replays successive baskets, one letter for each slug, through withChange and checks what
 * applyChanges makes of the service's list.
 */
import { expect, test } from 'vitest'
import { applyChanges, type PendingUpdate, withChange } from './basketChanges'

test.each([
  ['both added one', ['a', 'ab'], 'ac', 'abc'],
  ['each removed another', ['abc', 'bc'], 'ab', 'b'],
  ['a new order meets a removal', ['abc', 'cba'], 'ac', 'ca'],
  ['what arrived unanswered was removed since', ['a', 'ab', 'a'], 'ab', 'a'],
  ['clearing was undone after it arrived', ['ab', '', 'ab'], '', 'ab'],
])('%s', (_, steps, theirs, expected) => {
  // From "a" to "ab", b is pending; the service's "ac" then becomes "abc".
  let pending: PendingUpdate | null = null
  for (let step = 1; step < steps.length; step++)
    pending = withChange(pending, [...steps[step - 1]!], [...steps[step]!])
  expect(applyChanges(pending!, [...theirs]).join('')).toBe(expected)
})
