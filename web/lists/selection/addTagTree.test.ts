import { expect, test } from 'vitest'
import { buildAddTagTree, withTags, type TagNode } from './addTagTree'

const outline = (nodes: readonly TagNode[]): unknown[] =>
  nodes.map(({ path, name, children }) => [path, name, ...outline(children)])

test('tags lie below their parents, each with a path of its own', () => {
  expect(outline(buildAddTagTree(['b/c', 'b', '', 'R&amp;D', '/x/y', 'a/b/c']))).toEqual([
    ['/x', '/x', ['/x/y', 'y']],
    ['a', 'a', ['a/b', 'b', ['a/b/c', 'c']]],
    ['b', 'b', ['b/c', 'c']],
    ['R&amp;D', 'R&D'],
  ])
})

test('added tags stand in a line below the text, or in place of an empty one', () => {
  expect(withTags('<p>text</p>', ['a', 'b/c'])).toBe('<p>text</p><p>#a #b/c </p>')
  expect(withTags('<p></p>', ['a'])).toBe('<p>#a </p>')
  expect(withTags('<p><img src="a.png"></p>', ['a'])).toBe('<p><img src="a.png"></p><p>#a </p>')
})
