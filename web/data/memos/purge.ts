import { batchesOf } from '@common/batches'
import { daysAgo, daysAgoLong } from '@common/dates'
import type { DataContext } from '../context'
import { haveSameWriting } from '../files/fileLists'
import { isPurged } from '../queries/recycleBin'
import { isLive, isLocalSlug, type MemoRecord } from '../records'
import { deleteRowsWith } from '../rowsWith'
import { announceNeighbours } from './deleteMemo'
import { queueActions, takeAllBack } from './queue'
import { changeMemos, storeMemos } from './storeMemos'

/** A purged memo keeps its row, as one that left the bin a day ago: a later pull must not bring it back. */
const PURGED_DAYS = 31

/** A bin may hold all memos of a large tag. Whoever writes while it is emptied waits for so many at most. */
const PURGED_AT_ONCE = 500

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

/**
 * Purges memos that the user has seen in the recycle bin, and answers them. Those that have left it since, or that
 * somebody has written to, stay as they are.
 */
function purgeSeen(context: DataContext, seen: readonly MemoRecord[]): Promise<MemoRecord[]> {
  return changeMemos(context, async () => {
    const found = await context.database.memos.bulkGet(seen.map(({ id }) => id!))
    const memos = found.filter(
      (memo, index): memo is MemoRecord =>
        !!memo && !isLive(memo) && !isPurged(context, memo) && haveSameWriting(memo, seen[index]!),
    )
    await purge(context, memos)
    return memos
  })
}

/** Deletes for good what the user was asked about: the memos of `listRecycle`. False while offline. */
export async function clearRecycle(context: DataContext, counted: readonly MemoRecord[]): Promise<boolean> {
  if (context.state.isOffline) return false
  for (const part of batchesOf(counted, PURGED_AT_ONCE)) await purgeSeen(context, part)
  context.requestSync()
  return true
}

/** Deletes a memo of the recycle bin for good. False while offline, or when it is not there as it was shown. */
export async function forceDeleteMemo(context: DataContext, shown: MemoRecord): Promise<boolean> {
  if (context.state.isOffline) return false
  const [purged] = await purgeSeen(context, [shown])
  if (!purged) return false
  await announceNeighbours(context, purged)
  context.requestSync()
  return true
}
