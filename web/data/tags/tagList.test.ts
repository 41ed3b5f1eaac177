/*
 * Checks the tag list and the tag order against an in-memory database with no service behind it.
 * Memos go straight into the tables, and the expected counts come from the data layer following
 * those writes. Each test opens fresh windows, so no rows pass from one to the next.
 */
import { expect, test } from 'vitest'
import { memo, openDataLayer, openWindows } from '../testing/dataLayer'
import { sortTags } from './tagOrder'

test('the list holds the tags in use, with what the service knows of them', async () => {
  const { DBUtil, context } = openDataLayer()
  const { memos, tagInfos } = context.database
  await memos.bulkAdd([memo('#a/b'), memo('#a&amp;b/c'), memo('#c'), memo('#gone', { deleted_at_long: 1 })])
  await tagInfos.bulkAdd([
    { id: 1, name: 'a', icon_type: 'emoji', icon_value: '🌱', pin: 1 },
    { id: 2, name: 'gone', pin: 1 },
  ])
  const list = (await DBUtil.getTags()).map(({ name, count, icon_value, pin }) => [
    name,
    count,
    icon_value,
    pin,
  ])
  // The list starts from counted tags and only then joins what is known of them, so "gone" stays
  // out despite its pin. "a" counts 1 through its sub-tag.
  expect(list).toEqual([
    ['a', 1, '🌱', 1],
    ['a/b', 1, undefined, undefined],
    ['a&amp;b', 1, undefined, undefined],
    ['a&amp;b/c', 1, undefined, undefined],
    ['c', 1, undefined, undefined],
  ])
  expect(await DBUtil.getPinnedTags()).toMatchObject([{ name: 'a', count: 1, has_memo: true }])
  // Newest memo first; "a" and "a&amp;b" drop out because a sub-tag of each is there.
  expect(await DBUtil.loadLatestTagNames()).toEqual(['c', 'a&amp;b/c', 'a/b'])
  expect(await DBUtil.getMemoCountByTagName('a&b')).toBe(1)
})

test('a tag whose quotes another client has written in its own way is found, pinned and renamed', async () => {
  const { DBUtil, context } = openDataLayer()
  await context.database.memos.add(memo('<p>#say&quot;hi&quot; now</p>'))
  await DBUtil.pinTag('say"hi"')
  expect(await DBUtil.getPinnedTags()).toMatchObject([{ name: 'say"hi"', count: 1 }])
  expect(await DBUtil.getTags()).toMatchObject([{ pin: 1 }])
  expect(await DBUtil.getMemoIds({ tag: 'say"hi"' })).toHaveLength(1)
  await DBUtil.renameTag('say"hi"', 'greet')
  expect(await context.database.memos.toArray()).toMatchObject([{ content: '<p>#greet now</p>' }])
})

test('the list follows what this window and others write', async () => {
  const [first, second] = openWindows(2)
  const listed = async () => (await first!.DBUtil.getTags()).map(({ name, count }) => `${name} ${count}`)
  const { memos } = first!.context.database
  const id = await memos.add(memo('#a #b'))
  expect(await listed()).toEqual(['a 1', 'b 1'])
  await memos.delete(id)
  expect(await listed()).toEqual([])
  await second!.context.database.memos.add(memo('#c'))
  // The other window's write arrives by message, so this has to poll; the window's own writes show
  // in its next read.
  await expect.poll(listed).toEqual(['c 1'])
  await memos.clear()
  expect(await listed()).toEqual([])
})

test.each([
  ['2025-05-14 00:00:00', ['', '2', 'b', 'B', '#x', '中']],
  ['2020-01-01 00:00:00', ['', '#x', '2', 'B', 'b', '中']],
])('an account made at %s sorts tags as %j', (created_at, sorted) => {
  const { context } = openDataLayer()
  context.services.page.updateUser({ created_at })
  const names = (tags: { name: string }[]) => tags.map(({ name }) => name)
  const tags = ['中', 'b', '#x', 'B', '2', ''].map((name) => ({ name }))
  expect(names(sortTags(context, tags))).toEqual(sorted)
  const some = ['a', 'b', 'c'].map((name) => ({ name }))
  // "c" has no place and counts as -1, ahead of "b" at 0 and "a" at 1.
  expect(names(sortTags(context, some, ['b', 'a']))).toEqual(['c', 'b', 'a'])
})
