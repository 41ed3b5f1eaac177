import { textDigest } from '@common/service/signature'
import type { DataContext } from '../context'
import { eachMemo } from '../counts'
import { attachmentsOf, idOf } from '../files/fileLists'
import { orElse } from '../orElse'
import { isLive, type MemoRecord } from '../records'

type Comparable = Pick<MemoRecord, 'content' | 'files' | 'file_ids'> & { created_at?: string }

/** Equal for memos with the same text and attachments and, when that counts, the same time of creation. */
function digestOf(memo: Comparable, includesCreation: boolean): string {
  // By their ids: the addresses of one file differ from day to day.
  const attachments = attachmentsOf(memo).map(idOf)
  return textDigest(
    JSON.stringify([memo.content ?? '', attachments, includesCreation && (memo.created_at ?? '')]),
  )
}

/** The live memos that repeat an earlier one. */
export const getDuplicatedMemos = (context: DataContext, includesCreation = false): Promise<MemoRecord[]> =>
  orElse(context, 'Error in getDuplicatedMemos:', [], async () => {
    const seen = new Set<string>()
    const duplicates: MemoRecord[] = []
    await eachMemo(context.database, (memo) => {
      if (!isLive(memo)) return
      const digest = digestOf(memo, includesCreation)
      if (seen.has(digest)) duplicates.push(memo)
      seen.add(digest)
    })
    return duplicates
  })

/** Those of the candidates, records that are to be imported for instance, that equal a live memo. */
export const checkDuplicatedMemos = <Candidate extends Comparable>(
  context: DataContext,
  candidates: readonly Candidate[] | null | undefined,
  includesCreation = false,
): Promise<Candidate[]> =>
  orElse(context, 'Error in checkDuplicatedMemos:', [], async () => {
    if (!candidates?.length) return []
    const stored = new Set<string>()
    await eachMemo(context.database, (memo) => {
      if (isLive(memo)) stored.add(digestOf(memo, includesCreation))
    })
    return candidates.filter((candidate) => stored.has(digestOf(candidate, includesCreation)))
  })
