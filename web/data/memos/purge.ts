import { daysAgo, daysAgoLong } from '@common/dates'
import type { DataContext } from '../context'
import { binnedMemos } from '../queries/recycleBin'
import { isLocalSlug, type MemoRecord } from '../records'
import { deleteRowsWith } from '../rowsWith'
import { announceNeighbours } from './deleteMemo'
import { findMemo } from './editMemo'
import { queueActions, takeAllBack } from './queue'
import { changeMemos, storeMemos } from './storeMemos'

/** A purged memo keeps its row, as one that left the bin a day ago: a later pull must not bring it back. */
const PURGED_DAYS = 31

export const purgedAt = (now: number) => ({
  deleted_at: daysAgo(PURGED_DAYS, now),
  deleted_at_long: daysAgoLong(PURGED_DAYS, now),
})

async function purge(context: DataContext, memos: readonly MemoRecord[]): Promise<void> {
  const { database, services } = context
  const { deleted_at, deleted_at_long } = purgedAt(services.environment.clock.now())
  await storeMemos(
    context,
    memos.map((memo) => ({ ...memo, deleted_at, deleted_at_long, pin: 0 })),
  )
  // Nothing else of them needs to reach the service: an edit would bring a memo back into the bin.
  const slugs = memos.map(({ slug }) => slug)
  await takeAllBack(context, slugs, 'edit', 'edit_created_at', 'delete', 'restore', 'pin', 'unpin')
  await deleteRowsWith(database.memo_content_histories, 'slug', slugs)
  await deleteRowsWith(database.history, 'slug', slugs)
  // The service never had the others.
  const known = memos.filter(({ slug }) => !isLocalSlug(slug))
  await queueActions(context, 'force_delete', known, () => ({ deleted_at }))
}

/** Empties the recycle bin for good. False while offline. */
export async function clearRecycle(context: DataContext): Promise<boolean> {
  if (context.state.isOffline) return false
  await changeMemos(context, async () => {
    await purge(context, await binnedMemos(context).toArray())
  })
  context.requestSync()
  return true
}

/** Deletes one memo for good. False while offline, or when there is no such memo. */
export async function forceDeleteMemo(
  context: DataContext,
  { slug }: Pick<MemoRecord, 'slug'>,
): Promise<boolean> {
  if (context.state.isOffline) return false
  const purged = await changeMemos(context, async () => {
    const memo = await findMemo(context, null, slug)
    if (memo) await purge(context, [memo])
    return memo
  })
  if (!purged) return false
  await announceNeighbours(context, purged)
  context.requestSync()
  return true
}
