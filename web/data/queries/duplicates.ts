/** Memos that say the same. Only short marks of their texts are kept: the texts of all would fill the memory. */
import { batchesOf } from '@common/batches'
import { breathe } from '@web/services/pacing'
import type { DataContext } from '../context'
import { eachMemo } from '../eachMemo'
import { orElse } from '../orElse'
import { isLive, type MemoRecord } from '../records'
import { markOf } from './memoFacts'

type Candidate = Partial<MemoRecord>

const listText = (list: unknown): string => JSON.stringify(Array.isArray(list) ? list : [])

/** Equal for two memos exactly when they are duplicates. */
const keyText = ({ content, files, file_ids, created_at_long }: Candidate, comparesDates: boolean): string =>
  [content ?? '', listText(files), listText(file_ids), ...(comparesDates ? [created_at_long] : [])].join('|')

/** The live memos that repeat one written earlier. */
export const getDuplicatedMemos = (context: DataContext, comparesDates = false): Promise<MemoRecord[]> =>
  orElse(context, 'Error in getDuplicatedMemos:', [], async () => {
    const { database } = context
    const alike = new Map<number, number[]>()
    await eachMemo(database, (memo) => {
      if (!isLive(memo)) return
      const marked = markOf(keyText(memo, comparesDates))
      const ids = alike.get(marked)
      if (ids) ids.push(memo.id!)
      else alike.set(marked, [memo.id!])
    })
    const duplicates: MemoRecord[] = []
    for (const ids of alike.values()) {
      if (ids.length < 2) continue
      const seen = new Set<string>()
      for (const memo of await database.memos.bulkGet(ids)) {
        const key = memo && keyText(memo, comparesDates)
        if (key && seen.has(key)) duplicates.push(memo)
        else if (key) seen.add(key)
      }
    }
    return duplicates.sort((a, b) => a.id! - b.id!)
  })

interface ImportCandidate extends Candidate {
  /** Of a memo that has yet to upload its attachments: their sizes in bytes. Asked only where the text is known. */
  attachmentSizes?: () => Promise<number[]>
  /** No time of creation tells it, so an imported memo counts too that lacks some of them: they were refused. */
  isUndated?: boolean
}

const datedText = ({ content, created_at_long }: Candidate) => `time ${created_at_long}@${content ?? ''}`

/** Whether a stored memo came from a candidate of the same text whose attachments have these sizes. */
function hasAttachmentsOf(stored: Candidate, sizes: readonly number[], mayLackSome: boolean): boolean {
  const missing = [...sizes]
  for (const { size } of stored.files ?? []) {
    const place = missing.indexOf(size!)
    if (place < 0) return false
    missing.splice(place, 1)
  }
  return missing.length === 0 || (mayLackSome && stored.memo_from === 'import')
}

/** Memos read at a time. */
const BATCH = 500

/**
 * Those of the candidates that equal a live memo. One with `attachmentSizes` is known by its text and its time of
 * creation, or else by its text and those sizes: a missing or future date was stored as the time of the import.
 * It fails rather than answering that there are none.
 */
export async function checkDuplicatedMemos<Memo extends ImportCandidate>(
  { database, search }: DataContext,
  candidates: readonly Memo[],
  comparesDates = false,
): Promise<Memo[]> {
  if (!candidates.length) return []
  const marks = new Set<number>()
  for (const { content } of candidates) {
    marks.add(markOf(content ?? ''))
    await breathe()
  }
  const alike = await search.findMarked(marks)
  const known = new Set<string>()
  const storedByText = new Map<string, Candidate[]>()
  for (const ids of batchesOf(alike, BATCH))
    for (const memo of await database.memos.bulkGet(ids)) {
      if (!memo || !isLive(memo)) continue
      const { content, files, memo_from } = memo
      known.add(keyText(memo, comparesDates)).add(datedText(memo))
      const stored = storedByText.get(content ?? '')
      if (stored) stored.push({ files, memo_from })
      else storedByText.set(content ?? '', [{ files, memo_from }])
    }

  const duplicates: Memo[] = []
  for (const memo of candidates) {
    const stored = storedByText.get(memo.content ?? '')
    if (!stored) continue
    const { attachmentSizes, isUndated = false } = memo
    let isKnown = known.has(attachmentSizes ? datedText(memo) : keyText(memo, comparesDates))
    if (!isKnown && attachmentSizes) {
      const sizes = await attachmentSizes()
      isKnown = stored.some((one) => hasAttachmentsOf(one, sizes, isUndated))
    }
    if (isKnown) duplicates.push(memo)
  }
  return duplicates
}
