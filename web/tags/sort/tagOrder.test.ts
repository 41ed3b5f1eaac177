/*
 * Checks where a dragged row lands and which order follows, with depths counted in rows from the
 * top.
 */
import { expect, test } from 'vitest'
import { linkTagNodes, openTagRows, tagNodes } from '../tagTree'
import { dropPlace, flattenTags, moveTag } from './tagOrder'

const tree = linkTagNodes(tagNodes(['a/x', 'a/y', 'b', 'c'].map((name) => ({ name, count: 1 }))).nodes)
// a, a/x, a/y, b, c
const rows = openTagRows(tree, { expanded: new Set(['a']) })

// "c" at 2.5 is over "a/y", so the block of "a", rows 0 to 2, counts; past its middle, 1.5, "c"
// lands after it.
test.each([
  ['b', 0.2, 'b a a/x a/y c'],
  ['c', 2.5, 'a a/x a/y c b'],
  ['b', 99, 'a a/x a/y c b'],
  ['b', 3.9, 'a a/x a/y b c'],
  ['a/x', 2.8, 'a a/y a/x b c'],
  ['a/x', 3.2, null],
  ['a/y', 0.5, null],
])('%s dropped %d rows down', (path, depth, order) => {
  const dragged = rows.find(({ node }) => node.value === path)!
  const place = dropPlace(rows, dragged, depth)
  expect(place && flattenTags(moveTag(tree, dragged.node, place.to)).join(' ')).toBe(order)
})
