import type { DataContext } from '../context'
import { orElse } from '../orElse'
import { ownerOf } from '../owner'
import { getSlugList } from '../queries/lookups'
import type { MemoRecord } from '../records'
import { rowsWith } from '../rowsWith'
import { storePulledMemos } from './storePulledMemos'
import { SyncRun } from './syncRun'

/**
 * Memos that a view got from the service, as they are here. Those that no sync has brought yet are stored first, so
 * that they can be changed like any other: the service would not ask what a change was written over.
 */
export async function bringMemos(context: DataContext, memos: readonly MemoRecord[]): Promise<MemoRecord[]> {
  const slugs = memos.map(({ slug }) => slug)
  async function findMissing() {
    const here = await rowsWith(context.database.memos, 'slug', slugs)
    return memos.filter(({ slug }) => !here.some((memo) => memo.slug === slug))
  }
  await orElse(context, 'Memos of the service were not stored:', undefined, async () => {
    if (!(await findMissing()).length) return
    const run = new SyncRun(context, await ownerOf(context.database), new AbortController().signal, false)
    // A sync may have brought newer versions of them meanwhile.
    await run.change(async () => storePulledMemos(run, await findMissing(), null))
    context.tell('memo-list-updated')
  })
  return getSlugList(context, slugs)
}
