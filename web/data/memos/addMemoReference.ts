import { getMemoUrl } from '@common/pages/memoAddress'
import type { DataContext } from '../context'
import type { MemoRecord } from '../records'
import { editMemo, findMemo } from './editMemo'

type Named = Pick<MemoRecord, 'slug'> & Partial<MemoRecord>

/** Appends a link to one memo to another. Answers the other as it is then, or false. */
export async function addMemoReference(
  context: DataContext,
  referrer: Named | null | undefined,
  target: Named | null | undefined,
): Promise<MemoRecord | false> {
  if (!referrer?.slug || !target) return false
  const stored = await findMemo(context, target.id, target.slug)
  if (!stored) return false
  const edited = await editMemo(context, {
    memo_id: stored.id!,
    content: `${stored.content}<p>${getMemoUrl(referrer.slug)}</p>`,
  })
  if (!(edited instanceof Error)) return edited
  context.services.environment.log.error('Error adding memo reference:', edited)
  return false
}
