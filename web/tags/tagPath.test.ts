/*
 * Checks the rules of tag paths on plain strings: what makes a path valid, where a tag lies after
 * a move, and when a move merges tags.
 */
import { expect, test } from 'vitest'
import {
  dropParentSegment,
  isMerge,
  isSameOrDescendantTag,
  movedTagPath,
  parentTagPath,
  replaceTagPrefix,
  validateTagPath,
} from './tagPath'

test('a path has no empty part and no "#"', () => {
  const faults = ['a//b', '/a', 'a/', '', 'a/#b', 'a/b'].map(validateTagPath)
  expect(faults).toEqual(['empty', 'empty', 'empty', 'empty', 'hash', null])
})

test('a tag moves below another, to the top, or up one level', () => {
  expect(movedTagPath('a/b/c', 'x/y')).toBe('x/y/c')
  expect(movedTagPath('a/b/c', '')).toBe('c')
  expect(movedTagPath('a/b c', 'x')).toBe('x/bc')
  // "a" has no part above its last one, so nothing is dropped.
  expect(['a/b/c', 'a/b', 'a'].map(dropParentSegment)).toEqual(['a/c', 'b', 'a'])
  expect(['a/b/c', 'a'].map(parentTagPath)).toEqual(['a/b', ''])
})

test('only whole parts of a path count as above it', () => {
  expect(isSameOrDescendantTag('a/b/c', 'a/b')).toBe(true)
  expect(isSameOrDescendantTag('a/bc', 'a/b')).toBe(false)
  // An empty ancestor stands for the top level and is above no tag here.
  expect(isSameOrDescendantTag('a', '')).toBe(false)
  expect(['a', 'a/b', 'ab'].map((path) => replaceTagPrefix(path, 'a', 'x/y'))).toEqual(['x/y', 'x/y/b', 'ab'])
})

// Tags that move along do not count as met: "x/x/y" lies below the target "x" but also below the
// moving "x/x". "x/y" stays where it is, so it makes a merge.
test.each([
  ['a/x', 'b/x', ['a/x', 'b/x'], true],
  ['a/x', 'b/x', ['a/x', 'b/x/y'], true],
  ['a/x', 'b/x', ['a/x', 'b', 'b/xy'], false],
  ['x/x', 'x', ['x/x/y'], false],
  ['x/x', 'x', ['x/x', 'x/y'], true],
])('%s moves to %s among %j: a merge is %s', (path, target, tagsInUse, expected) =>
  expect(isMerge(path, target, tagsInUse)).toBe(expected),
)
