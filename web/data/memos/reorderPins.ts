import type { DataContext } from '../context'
import { orElse } from '../orElse'
import { isLive } from '../records'
import { announceMemos } from './announce'
import { applyEdit } from './editMemo'
import { changeMemos } from './storeMemos'

/** Beyond it the weights are counted anew, before they grow too large for the service. */
const HEAVIEST_PIN = 90

/**
 * Puts the pinned memos in this order, above those that it does not name. They exchange the weights that they have, and
 * nothing else of them changes. False when it could not be stored.
 */
export const reorderPins = (context: DataContext, slugs: readonly string[]): Promise<boolean> =>
  orElse(context, 'The order of the pins was not stored', false, async () => {
    const changed = await changeMemos(context, async () => {
      const pinned = await context.database.memos.where('pin').above(0).filter(isLive).reverse().toArray()
      const weights = pinned.map(({ pin }) => pin)
      const areUsable = new Set(weights).size === weights.length && weights[0]! <= HEAVIEST_PIN
      const placeOf = (slug: string) => (slugs.includes(slug) ? slugs.indexOf(slug) : slugs.length)
      const edits = pinned
        .sort((a, b) => placeOf(a.slug) - placeOf(b.slug))
        .map((memo, place) => ({ memo, pin: areUsable ? weights[place]! : pinned.length - place }))
        .filter(({ memo, pin }) => memo.pin !== pin)
      for (const { memo, pin } of edits)
        await applyEdit(context, { memo_id: memo.id, content: memo.content, pin })
      return edits.map(({ memo }) => memo.slug)
    })
    if (changed.length) context.requestSync()
    await announceMemos(context, changed)
    return true
  })
