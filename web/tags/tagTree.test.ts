/*
 * Checks the tree of tags from the flat list to the rows that show. The helpers build a tree from
 * names and counts and write trees and rows as short texts, so that each case compares whole
 * shapes.
 */
import { expect, test } from 'vitest'
import {
  filterTagTree,
  linkTagNodes,
  openTagRows,
  pinnedTagNodes,
  tagNodes,
  type TagTreeNode,
} from './tagTree'

const treeOf = (tags: Record<string, number>) =>
  linkTagNodes(tagNodes(Object.entries(tags).map(([name, count]) => ({ name, count }))).nodes)

/** "work 5 (meeting 3 (2024 1))" */
const drawn = (nodes: readonly TagTreeNode[]): string =>
  nodes
    .map(({ display, count, children }) => {
      const below = children.length ? ` (${drawn(children)})` : ''
      return `${display} ${count}${below}`
    })
    .join(', ')

// Counts are not summed up the tree: "/inbox" stays at 0 above 2 and 1. Two spellings of one path
// do add up, 1 and 2 to 3. "x//y" keeps its empty middle part as a node with an empty label, while
// a wholly empty name is skipped.
test.each([
  [{ work: 5, 'work/meeting': 3, 'work/meeting/2024': 1 }, 'work 5 (meeting 3 (2024 1))'],
  [{ 'a&amp;b': 1, 'a&b': 2 }, 'a&b 3'],
  [{ '/inbox/today': 2, '/inbox/later': 1 }, '/inbox 0 (today 2, later 1)'],
  [{ 'x//y': 1 }, 'x 0 ( 0 (y 1))'],
  [{ '': 0, '/': 1, __proto__x: 1 }, '/ 1, __proto__x 1'],
])('%j makes the tree %s', (tags, expected) => {
  expect(drawn(treeOf(tags))).toBe(expected)
})

test('paths that no memo carries by that name are still to be counted', () => {
  // The leading "/" belongs to the top tag, so the path above is "/a", with no empty one over it.
  const { uncounted } = tagNodes([{ name: '/a/b', count: 1 }])
  expect(uncounted.map(({ value }) => value)).toEqual(['/a'])
})

const tree = treeOf({ work: 5, 'work/meeting': 3, 'work/meeting/2024': 1, home: 1 })

test('a pinned tag shows its whole path, and what is below it', () => {
  const pinned = [
    { name: 'work/meeting', count: 3 },
    { name: 'gone', count: 1 },
  ]
  // "gone" is not in the tree, so it gets no children but keeps the count from its own entry.
  expect(drawn(pinnedTagNodes(pinned, tree))).toBe('work/meeting 3 (2024 1), gone 1')
})

const shown = (nodes: readonly TagTreeNode[], expanded: string[], expandedPinned?: string[]) =>
  openTagRows(nodes, {
    expanded: new Set(expanded),
    expandedPinned: expandedPinned && new Set(expandedPinned),
  }).map(({ node, level }) => `${level} ${node.value}`)

test('the search keeps what is above a match, open, and what is below it, as it was', () => {
  const found = filterTagTree(tree, ' MEET ')
  // "work" is opened for the match below it. The match itself is not forced open, so "2024" shows
  // only once "work/meeting" is expanded.
  expect(shown(found, [])).toEqual(['1 work', '2 work/meeting'])
  expect(shown(found, ['work/meeting'])).toHaveLength(3)
  // A blank search hands back the very same tree, not a copy.
  expect(filterTagTree(tree, '  ')).toBe(tree)
  expect(filterTagTree(tree, 'nothing')).toEqual([])
})

test('pinned rows open by themselves, those below them with all others', () => {
  const pinned = pinnedTagNodes([{ name: 'work', count: 5 }], tree)
  // "work" is in the general set, but a pinned row at the top heeds only the pinned set, which is
  // empty here.
  expect(shown(pinned, ['work', 'work/meeting'], [])).toEqual(['1 work'])
  // The pinned set opens "work" and the general one "work/meeting", which makes three rows.
  expect(shown(pinned, ['work/meeting'], ['work'])).toHaveLength(3)
})

test('each row has a key of its own, also where a pinned tag shows twice', () => {
  const pinned = pinnedTagNodes(
    [
      { name: 'work', count: 5 },
      { name: 'work/meeting', count: 3 },
    ],
    tree,
  )
  const open = new Set(['work', 'work/meeting'])
  const rows = openTagRows(pinned, { expanded: open, expandedPinned: open })
  // "work" brings three rows and "work/meeting" two more. A key starts with the keys above it, so
  // the second "work/meeting" differs from "work work/meeting".
  expect(rows).toHaveLength(5)
  expect(new Set(rows.map(({ key }) => key)).size).toBe(5)
})
