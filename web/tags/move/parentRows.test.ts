/*
 * Checks which parents a moving tag is offered, each row written as its key with any refusal in
 * brackets.
 */
import { expect, test } from 'vitest'
import { faultInQuery, parentRows, sortedCandidates, type MovingTag } from './parentRows'

const moving: MovingTag = {
  tagName: 'a/b',
  currentParent: 'a',
  candidates: ['x', 'a', '中', 'p'],
  pinnedNames: ['p'],
}
const offered = (query: string, tag: Partial<MovingTag> = {}) => {
  const subject = { ...moving, ...tag }
  return parentRows(subject, sortedCandidates(subject), query, 'Top level').map(
    ({ key, refusal }) => key + (refusal ? ` (${refusal})` : ''),
  )
}

test('pinned tags come first, and the present parent cannot be chosen', () => {
  expect(offered('')).toEqual(['__top__', 'p', '中', 'a (same)', 'x'])
  expect(offered('', { tagName: 'b', currentParent: '' })[0]).toBe('__top__ (same)')
})

test('what is typed may name a new parent, but not the tag itself', () => {
  expect(offered('#x / y')).toEqual(['__create__x/y'])
  // "a/b/c" would lie below the moving "a/b", so no row is made for it.
  expect(offered('a/b/c')).toEqual([])
  expect(offered('x')).toEqual(['x'])
  // A lone "#" is stripped to nothing, which counts as no query yet and not as a fault.
  expect(['a//b', 'a#b', '#', 'a'].map(faultInQuery)).toEqual(['empty', 'hash', null, null])
  expect(offered('a//b')).toEqual([])
})
