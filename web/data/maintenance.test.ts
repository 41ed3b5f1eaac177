import { expect, test } from 'vitest'
import { memo, openDataLayer } from './testing/dataLayer'

const DAY = 24 * 60 * 60
const slugs = (memos: readonly { slug: string }[]) => memos.map(({ slug }) => slug)

test('the recycle bin holds what was deleted within 30 days, and can be emptied', async () => {
  const { DBUtil, context } = openDataLayer()
  const { memos, memo_actions } = context.database
  const now = Math.floor(context.services.environment.clock.now() / 1000)
  await memos.bulkAdd([
    memo('older', { slug: 'older', deleted_at_long: now - 30 * DAY + 1 }),
    memo('latest', { slug: 'latest', deleted_at_long: now - 5 }),
    memo('gone', { slug: 'gone', deleted_at_long: now - 30 * DAY }),
    memo('unsent', { slug: 'local_1', deleted_at_long: now - 9 }),
    memo('live'),
  ])
  const bin = await DBUtil.getDeletedMemos(0, 2)
  expect([bin.total, slugs(bin.memos)]).toEqual([3, ['latest', 'local_1']])
  await DBUtil.insertHistory({ slug: 'latest', content: 'written once', timestamp: 1 })
  const counted = await DBUtil.listRecycle()
  expect(await DBUtil.clearRecycle(counted)).toBe(false)
  Object.defineProperty(context.state, 'isOffline', { value: false })
  expect(await DBUtil.clearRecycle(counted)).toBe(true)
  expect(await DBUtil.getDeletedMemos()).toEqual({ total: 0, memos: [] })
  expect(await DBUtil.getHistoryBySlug('latest')).toEqual([])
  const queued = (await memo_actions.toArray()).map(({ action, slug }) => [action, slug])
  expect(queued).toEqual([
    ['force_delete', 'latest'],
    ['force_delete', 'older'],
  ])
})

test('who writes while a full recycle bin is emptied waits for a part of it only', async () => {
  const { DBUtil, context } = openDataLayer()
  Object.defineProperty(context.state, 'isOffline', { value: false })
  const deleted_at_long = Math.floor(context.services.environment.clock.now() / 1000)
  const binned = Array.from({ length: 1100 }, (_, index) => memo('x', { slug: `d${index}`, deleted_at_long }))
  await context.database.memos.bulkAdd(binned)
  const emptied = DBUtil.clearRecycle(await DBUtil.listRecycle())
  await context.database.memos.add(memo('written meanwhile'))
  expect((await DBUtil.getDeletedMemos(0, 1)).total).toBeGreaterThan(0)
  await emptied
  expect((await DBUtil.getDeletedMemos(0, 1)).total).toBe(0)
})

test('pinned memos stand by their weight', async () => {
  const { DBUtil, context } = openDataLayer()
  const pinned = Array.from({ length: 12 }, (_, index) => memo('x', { slug: `p${index}`, pin: index }))
  pinned[11]!.deleted_at_long = 1
  await context.database.memos.bulkAdd(pinned)
  expect(slugs(await DBUtil.getPinnedMemos())).toEqual(
    [10, 9, 8, 7, 6, 5, 4, 3, 2, 1].map((pin) => `p${pin}`),
  )
})

test('memos that say the same are found, here and before an import', async () => {
  const { DBUtil, context } = openDataLayer()
  await context.database.memos.bulkAdd([
    memo('same', { slug: 'first', created_at_long: 1 }),
    memo('other'),
    memo('same', { slug: 'second', created_at_long: 2 }),
    memo('same', { deleted_at_long: 1 }),
  ])
  expect(slugs(await DBUtil.getDuplicatedMemos())).toEqual(['second'])
  expect(await DBUtil.getDuplicatedMemos(true)).toEqual([])
  const known = { content: '<p>other</p>', files: [], file_ids: [] }
  expect(await DBUtil.checkDuplicatedMemos([known, { content: 'new' }])).toEqual([known])
})

test('the history of a memo keeps ten states, and all of the last 30 days', async () => {
  const { DBUtil, context } = openDataLayer()
  const now = context.services.environment.clock.now()
  const save = (timestamp: number) => DBUtil.insertHistory({ slug: 'a', content: `${timestamp}`, timestamp })
  for (let index = 0; index < 12; index++) await save(now - 40 * DAY * 1000 + index)
  expect(await DBUtil.getHistoryBySlug('a')).toHaveLength(10)
  for (let index = 0; index < 12; index++) await save(now + index)
  expect(await DBUtil.getHistoryBySlug('a')).toHaveLength(12)

  const id = await DBUtil.insertHistory({ slug: 'b', content: 'a word', timestamp: now })
  await DBUtil.insertHistory({ id, slug: 'b', content: 'two words', timestamp: now + 2000 })
  expect(await DBUtil.getHistoryBySlug('b')).toMatchObject([{ content: 'two words' }])
})

test('a reference is a link at the end of the other memo', async () => {
  const { DBUtil, context } = openDataLayer()
  await context.database.memos.bulkAdd([memo('<p>a</p>', { slug: 'a' }), memo('<p>b</p>', { slug: 'b' })])
  await DBUtil.addMemoReference({ slug: 'a' }, { slug: 'b' })
  const { memos } = await DBUtil.getMemos()
  expect(memos.map(({ slug, backlinked_memos }) => [slug, slugs(backlinked_memos!)])).toEqual([
    ['b', []],
    ['a', ['b']],
  ])
  expect(await DBUtil.addMemoReference({ slug: 'a' }, { slug: 'none' })).toBe(false)
})
