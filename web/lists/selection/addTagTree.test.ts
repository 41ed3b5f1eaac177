import { expect, test } from 'vitest'
import { buildAddTagTree, type TagNode } from './addTagTree'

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
