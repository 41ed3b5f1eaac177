import { expect, test } from 'vitest'
import {
  BreadcrumbItemType,
  buildTagBreadcrumbItems,
  computeBreadcrumbItemMaxWidth,
  foldBreadcrumbItems,
  tagParts,
  type BreadcrumbItem,
} from './breadcrumb'

const { HOME_ICON, TAG, ELLIPSIS } = BreadcrumbItemType
const items = (...types: BreadcrumbItem['type'][]): BreadcrumbItem[] =>
  types.map((type, index) => ({ type, title: String(index) }))

test('each part of a tag path leads to the tag that ends with it', () => {
  const pathsOf = (path: string) =>
    buildTagBreadcrumbItems(tagParts(path), () => []).map(({ title, fullTag }) => [title, fullTag])
  expect(pathsOf('a/b/c')).toEqual([
    ['a', 'a'],
    ['b', 'a/b'],
    ['c', 'a/b/c'],
  ])
  expect(pathsOf('/a/b')).toEqual([
    ['/a', '/a'],
    ['b', '/a/b'],
  ])
  expect(pathsOf('')).toEqual([])
})

test('what does not fit folds into one item, or leaves the last one alone', () => {
  const all = items(HOME_ICON, TAG, TAG, TAG)
  const { displayItems, hiddenItems } = foldBreadcrumbItems(all)
  expect(displayItems.map(({ type }) => type)).toEqual([HOME_ICON, ELLIPSIS, TAG])
  expect(hiddenItems).toEqual(all.slice(1, 3))
  expect(foldBreadcrumbItems(all, true).displayItems).toEqual([all[3]])
  expect(foldBreadcrumbItems(all.slice(0, 2)).displayItems).toHaveLength(2)
})

test.each([
  ['two items', items(HOME_ICON, TAG), 1, { windowWidth: 440 }, 280],
  ['two in a very narrow window', items(HOME_ICON, TAG), 1, { windowWidth: 439 }, 40],
  ['two beside the button that opens the sidebar', items(HOME_ICON, TAG), 1, { sidebarCollapsed: true }, 244],
  ['around folded ones', items(HOME_ICON, ELLIPSIS, TAG), 0, {}, 236],
  ['one of several', items(HOME_ICON, TAG, TAG, TAG), 1, {}, 193],
  ['the last of several', items(HOME_ICON, TAG, TAG, TAG), 3, {}, 232],
  ['one that is not measured yet', items(TAG, TAG, TAG), 0, { containerWidth: 0 }, 40],
])('%s get their share of the line', (_, displayItems, index, room, width) => {
  const line = { displayItems, index, containerWidth: 600, windowWidth: 1280, ...room }
  expect(computeBreadcrumbItemMaxWidth(line)).toBe(width)
})
