import { getMemoUrl } from '@common/pages/memoAddress'
import type { DataContext } from '../context'
import type { MemoRecord } from '../records'
import { afterWrite } from './afterWrite'
import { applyEdit, findMemo } from './editMemo'
import { changeMemos } from './storeMemos'

type Named = Pick<MemoRecord, 'slug'> & Partial<MemoRecord>

/** Appends a link to one memo to another. Answers the other as it is then, or false. */
export async function addMemoReference(
  context: DataContext,
  referrer: Named | null | undefined,
  target: Named | null | undefined,
): Promise<MemoRecord | false> {
  if (!referrer?.slug || !target) return false
  try {
    const linked = await changeMemos(context, async () => {
      // As it is now: another window may just have written to it.
      const stored = await findMemo(context, target.id, target.slug)
      if (!stored) return null
      const content = `${stored.content}<p>${getMemoUrl(referrer.slug)}</p>`
      return applyEdit(context, { memo_id: stored.id!, content })
    })
    return linked ? await afterWrite(context, linked, false) : false
  } catch (error) {
    context.services.environment.log.error('Error adding memo reference:', error)
    return false
  }
}
