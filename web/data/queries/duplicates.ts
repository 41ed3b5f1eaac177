/** Memos that read the same. Only short marks of their texts are kept: the texts of all would fill the memory. */
import { batchesOf } from '@common/batches'
import { breathe } from '@web/services/pacing'
import type { DataContext } from '../context'
import { eachMemo } from '../eachMemo'
import { orElse } from '../orElse'
import { isLive, type MemoRecord } from '../records'
import { withoutMarkup } from './memoFacts'
import { markOf, readingOf, withoutMemoNames } from './reading'

type Candidate = Partial<MemoRecord>

/** A file that was uploaded twice has two ids. */
const filesText = ({ files, file_ids }: Candidate): string =>
  JSON.stringify(files?.length ? files.map(({ size, id }) => size ?? id) : (file_ids ?? []))

/** Equal for two memos exactly when they are duplicates. */
const keyText = (memo: Candidate, comparesDates: boolean): string =>
  [readingOf(memo.content), filesText(memo), ...(comparesDates ? [memo.created_at_long] : [])].join('|')

/** The live memos that repeat one written earlier. */
export const getDuplicatedMemos = (context: DataContext, comparesDates = false): Promise<MemoRecord[]> =>
  orElse(context, 'Error in getDuplicatedMemos:', [], async () => {
    const { database } = context
    const alike = new Map<string, number[]>()
    await eachMemo(database, (memo) => {
      if (!isLive(memo)) return
      const mark = markOf(withoutMarkup(memo.content))
      const key = [mark, memo.files?.length, comparesDates && memo.created_at_long].join()
      const ids = alike.get(key)
      if (ids) ids.push(memo.id!)
      else alike.set(key, [memo.id!])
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

const datedText = (text: string, { created_at_long }: Candidate) => `time ${created_at_long}@${text}`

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
 * The candidates that equal a live memo, each with that memo's slug. One with `attachmentSizes` is known by its text and
 * its time of creation, or else by its text and those sizes: a missing or future date was stored as the time of the
 * import. One that links to memos of another account is known by its text and time, too.
 * It fails rather than answering that there are none.
 */
export async function findTwins<Memo extends ImportCandidate>(
  { database, search }: DataContext,
  candidates: readonly Memo[],
  comparesDates = false,
  /** Hears how much of the work is done, between 0 and 1. */
  onProgress: (share: number) => void = () => undefined,
): Promise<Map<Memo, string>> {
  const twins = new Map<Memo, string>()
  if (!candidates.length) return twins
  const marks = new Set<number>()
  for (const { content } of candidates) {
    marks.add(markOf(withoutMarkup(content)))
    await breathe()
  }
  const alike = await search.findMarked(marks)
  const known = new Map<string, string>()
  const storedByText = new Map<string, Candidate[]>()
  let read = 0
  for (const ids of batchesOf(alike, BATCH)) {
    onProgress((read += ids.length) / (alike.length + candidates.length))
    for (const memo of await database.memos.bulkGet(ids)) {
      if (!memo || !isLive(memo)) continue
      const { slug, files, memo_from } = memo
      const text = withoutMemoNames(readingOf(memo.content))
      known.set(keyText(memo, comparesDates), slug).set(datedText(text, memo), slug)
      const stored = storedByText.get(text)
      if (stored) stored.push({ slug, files, memo_from })
      else storedByText.set(text, [{ slug, files, memo_from }])
    }
  }

  for (const [place, memo] of candidates.entries()) {
    if (place % BATCH === 0) onProgress((alike.length + place) / (alike.length + candidates.length))
    await breathe()
    const written = readingOf(memo.content)
    const text = withoutMemoNames(written)
    const stored = storedByText.get(text)
    if (!stored) continue
    const { attachmentSizes, isUndated = false } = memo
    let twin = attachmentSizes ? undefined : known.get(keyText(memo, comparesDates))
    if (attachmentSizes || text !== written) twin ??= known.get(datedText(text, memo))
    if (!twin && attachmentSizes) {
      const sizes = await attachmentSizes()
      twin = stored.find((one) => hasAttachmentsOf(one, sizes, isUndated))?.slug
    }
    if (twin) twins.set(memo, twin)
  }
  return twins
}

/** Those of the candidates that equal a live memo. */
export const checkDuplicatedMemos = async <Memo extends ImportCandidate>(
  context: DataContext,
  candidates: readonly Memo[],
  comparesDates = false,
): Promise<Memo[]> => [...(await findTwins(context, candidates, comparesDates)).keys()]
