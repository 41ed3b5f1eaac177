import { today, todayLong } from '@common/dates'
import type { DataContext } from '../context'
import { orElse } from '../orElse'
import { isLive, isLocalSlug, type MemoRecord } from '../records'
import { announceMemos } from './announce'
import { findMemo } from './editMemo'
import { actionsOf, keepCreate, queueAction, takeBack } from './queue'
import { changeMemos, storeMemo } from './storeMemos'

type Named = Pick<MemoRecord, 'slug'> & Partial<MemoRecord>

/** Moves a memo to the recycle bin. False when there is none. */
export async function deleteMemo(
  context: DataContext,
  { slug }: Named,
  startsSync = false,
): Promise<boolean> {
  const { state, services } = context
  const { log } = services.environment
  try {
    const deleted = await changeMemos(context, async () => {
      const memo = await findMemo(context, null, slug)
      if (!memo) return null
      if (isLive(memo)) await moveToBin(context, memo)
      return memo
    })
    if (!deleted) {
      log.warn(`Memo not found: ${slug}`)
      return false
    }
    state.deletedSlugs.push(deleted.slug)
    await announceNeighbours(context, deleted)
    if (startsSync) context.requestSync()
    return true
  } catch (error) {
    log.error('Delete memo failed:', error)
    return false
  }
}

/** `deleteMemo` for callers that are inside a change already. */
export async function moveToBin(context: DataContext, memo: MemoRecord): Promise<void> {
  const now = context.services.environment.clock.now()
  Object.assign(memo, { deleted_at: today(now), deleted_at_long: todayLong(now), pin: 0 })
  await storeMemo(context, memo)
  await queueDelete(context, memo)
}

async function queueDelete(context: DataContext, memo: MemoRecord): Promise<void> {
  await takeBack(context, memo.slug, 'restore', 'pin', 'unpin')
  if (!isLocalSlug(memo.slug)) {
    await queueAction(context, 'delete', memo, { created_at: memo.created_at_long })
    return
  }
  // A create under way may arrive. It stays queued until its answer says what to delete.
  const isUnderWay = (await actionsOf(context, memo.slug)).some(({ sent_at }) => sent_at)
  if (!isUnderWay) await takeBack(context, memo.slug, 'create')
}

/** Takes a memo out of the recycle bin. False when there is none, or when it could not be stored. */
export async function restoreMemo(context: DataContext, { slug }: Named): Promise<boolean> {
  const restored = await orElse(context, 'Restore memo failed:', null, () => takeOutOfBin(context, slug))
  if (!restored) return false
  const { deletedSlugs } = context.state
  context.state.deletedSlugs = deletedSlugs.filter((deleted) => deleted !== restored.slug && deleted !== slug)
  context.requestSync()
  return true
}

function takeOutOfBin(context: DataContext, slug: string): Promise<MemoRecord | null> {
  return changeMemos(context, async () => {
    const memo = await findMemo(context, null, slug)
    if (!memo) return null
    if (isLive(memo)) return memo
    if (isLocalSlug(memo.slug)) {
      await storeMemo(context, revived(memo))
      await keepCreate(context, memo)
    } else if (await takeBack(context, memo.slug, 'delete')) await storeMemo(context, revived(memo))
    // The service has the deletion. The memo leaves the bin when the service has restored it.
    else {
      await takeBack(context, memo.slug, 'restore')
      await queueAction(context, 'restore', memo, { created_at: memo.created_at_long })
    }
    return memo
  })
}

const revived = (memo: MemoRecord): MemoRecord =>
  Object.assign(memo, { deleted_at: null, deleted_at_long: 0, pin: 0 })

/** Refreshes the memos that link to this one, and those that it links to. */
export async function announceNeighbours(context: DataContext, { slug }: MemoRecord): Promise<void> {
  const { links } = context.database
  const rows = await links.where('source').equals(slug).or('link').equals(slug).toArray()
  const slugs = new Set(rows.flatMap(({ source, link }) => [source, link]))
  slugs.delete(slug)
  if (slugs.size) await announceMemos(context, [...slugs])
}
