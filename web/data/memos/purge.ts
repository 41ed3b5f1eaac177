import { daysAgo, daysAgoLong } from '@common/dates'
import type { DataContext } from '../context'
import { binnedMemos } from '../queries/recycleBin'
import { isLocalSlug, type MemoRecord } from '../records'
import { announceNeighbours } from './deleteMemo'
import { findMemo } from './editMemo'
import { setKnownVersion } from './knownVersions'
import { queueAction, takeBack } from './queue'
import { changeMemos, storeMemo } from './storeMemos'

/** A purged memo keeps its row, as one that left the bin a day ago: a later pull must not bring it back. */
const PURGED_DAYS = 31

export const purgedAt = (now: number) => ({
  deleted_at: daysAgo(PURGED_DAYS, now),
  deleted_at_long: daysAgoLong(PURGED_DAYS, now),
})

async function purge(context: DataContext, memo: MemoRecord): Promise<void> {
  const { deleted_at, deleted_at_long } = purgedAt(context.services.environment.clock.now())
  await storeMemo(context, { ...memo, deleted_at, deleted_at_long, pin: 0 })
  // Nothing else of it needs to reach the service: an edit would bring the memo back into the bin.
  await takeBack(context, memo.slug, 'edit', 'edit_created_at', 'delete', 'restore')
  await setKnownVersion(context.database, memo.slug, null)
  await context.database.history.where('slug').equals(memo.slug).delete()
  // The service never had the others.
  if (!isLocalSlug(memo.slug)) await queueAction(context, 'force_delete', memo, { deleted_at })
}

/** Empties the recycle bin for good, but for memos on their way out of it. False while offline. */
export async function clearRecycle(context: DataContext): Promise<boolean> {
  if (context.state.isOffline) return false
  await changeMemos(context, async () => {
    const actions = await context.database.memo_actions.toArray()
    const returning = new Set(actions.filter(({ action }) => action === 'restore').map(({ slug }) => slug))
    for (const memo of await binnedMemos(context).toArray())
      if (!returning.has(memo.slug)) await purge(context, memo)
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
    if (memo) await purge(context, memo)
    return memo
  })
  if (!purged) return false
  await announceNeighbours(context, purged)
  context.requestSync()
  return true
}
