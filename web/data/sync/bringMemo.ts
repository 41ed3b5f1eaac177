import type { DataContext } from '../context'
import { findMemo } from '../memos/editMemo'
import { ownerOf } from '../owner'
import type { MemoRecord } from '../records'
import { pullMemo } from './pullMemos'
import { SyncRun } from './syncRun'

/**
 * A memo that a view has from the service, brought here so that it can be changed like any other: the service would not
 * ask what a change was written over. Null when it can't be had now.
 */
export async function bringMemo(context: DataContext, slug: string): Promise<MemoRecord | null> {
  const stored = await findMemo(context, null, slug)
  if (stored) return stored
  const run = new SyncRun(context, await ownerOf(context.database), new AbortController().signal, false)
  await pullMemo(run, slug, { onlyIfMissing: true })
  return (await findMemo(context, null, slug)) ?? null
}
