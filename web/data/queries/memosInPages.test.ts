/*
 * Stores four memos, turns each choice into keys and those into memos, then compares the slugs in
 * order, so both steps are checked together.
 */
import { expect, test } from 'vitest'
import { memo, openDataLayer } from '../testing/dataLayer'
import type { MemoChoice } from './memosInPages'

test('a choice yields exactly its live memos, each once and the newest first', async () => {
  const { context, DBUtil } = openDataLayer()
  // For the null choice, keys 1 and 3 are read as one stretch, which takes in the deleted 2 for
  // nothing; 50 gets its own.
  await context.database.memos.bulkAdd([
    memo('<p>#work budget</p>', { id: 1, slug: 'newest', created_at_long: 400 }),
    memo('<p>#work budget</p>', { id: 2, slug: 'gone', deleted_at_long: 5 }),
    memo('<p>budget</p>', { id: 3, slug: 'oldest', created_at_long: 100 }),
    memo('<p>#work/plan</p>', { id: 50, slug: 'synced', fake_slug: 'local_1', created_at_long: 200 }),
  ])
  // The slugs case names one memo by both its slugs, yet it must come once.
  const cases: [MemoChoice, string[]][] = [
    [null, ['newest', 'synced', 'oldest']],
    [{ tag: 'work' }, ['newest', 'synced']],
    [{ search: 'budget' }, ['newest', 'oldest']],
    [{ slugs: ['oldest', 'local_1', 'synced', 'gone', 'unknown'] }, ['synced', 'oldest']],
    [{ slugs: [] }, []],
  ]
  for (const [choice, slugs] of cases) {
    const memos = await DBUtil.getMemosByIds(await DBUtil.getMemoIds(choice))
    expect(
      memos.map(({ slug }) => slug),
      JSON.stringify(choice),
    ).toEqual(slugs)
  }
})
