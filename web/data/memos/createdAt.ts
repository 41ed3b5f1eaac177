import { formatSecondsToDateString, todayLong } from '@common/dates'
import type { DataContext } from '../context'
import { isLocalSlug } from '../records'
import { announceMemos } from './announce'
import { findMemo } from './editMemo'
import { keepCreate, queueCreatedAt } from './queue'
import { changeMemos, storeMemo } from './storeMemos'

/** Gives a memo another time of creation, in Unix seconds. False when there is no such memo. */
export async function updateMemoCreatedAt(
  context: DataContext,
  slug: string,
  moment: number,
): Promise<boolean> {
  const { clock, log } = context.services.environment
  const now = clock.now()
  const created_at_long = Number.isFinite(moment) ? Math.floor(moment) : todayLong(now)
  try {
    const changed = await changeMemos(context, async () => {
      const memo = await findMemo(context, null, slug)
      if (!memo) return null
      const created_at = formatSecondsToDateString(created_at_long, now)
      const redated = { ...memo, created_at, created_at_long }
      await storeMemo(context, redated)
      if (isLocalSlug(memo.slug)) await keepCreate(context, redated)
      else await queueCreatedAt(context, redated)
      return redated
    })
    if (!changed) return false
    await announceMemos(context, [changed.slug])
    return true
  } catch (error) {
    log.error('Error updating memo created_at:', error)
    return false
  }
}
