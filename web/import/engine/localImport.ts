/**
 * The road of everything but a CSV file: memos are written into the local database in batches, and the sync takes them
 * from there. A batch is stored whole or not at all, so a run that was cut off can be repeated without its duplicates.
 */
import { formatDateToLong, todayLong } from '@common/dates'
import { normalizeImportDate, startsWithDay } from '@common/import/dates'
import { DBUtil, type MemoFile, type NewMemo } from '@web/data'
import { environment, eventBus } from '@web/services'
import { timed } from '@web/services/analytics/measuring'
import { breathe, sleep } from '@web/services/pacing'
import { catchUp } from '@web/shell/catchUp'
import { isTooLong, MOST_ATTACHMENTS, ownPartsOf, shorten } from './content'
import type { ImportMediaRef } from './exportReader'
import { uploadMedia } from './mediaUpload'
import { leadLinks } from './memoLinks'
import type { FindFile } from './paths'
import { ImportProblem } from './problems'

const BATCH_SIZE = 200
const LOGGED_EVERY = 20
const LOOK_FOR_CANCEL_EVERY_MS = 100

/** Support reads these lines in the logs that users send. What a memo says never stands in them. */
export const log = (event: string, ...facts: object[]): void =>
  console.info(`[labs-import] ${event}`, ...facts)

export interface ParsedRow {
  content: string
  created_at: string
  /** Unix seconds, where they are known: `created_at` is what a clock showed, somewhere. */
  created_at_long?: number
  edited_at_long?: number
  /** What it was called where it comes from. */
  slug?: string
  mediaRefs?: readonly ImportMediaRef[]
}

interface ImportCandidate {
  /** As it will be stored. */
  content: string
  created_at_long: number
  edited_at_long?: number
  origin?: string
  slug?: string
  /** The beginning of a memo that comes back as several. */
  partOf?: ImportCandidate
  mediaRefs: readonly ImportMediaRef[]
  /** Only for a memo with attachments. */
  attachmentSizes?: () => Promise<number[]>
  /** It has no date that can be used, and gets the time of its import. */
  isUndated: boolean
  isShortened: boolean
}

export type DuplicateStrategy = 'cancel' | 'all' | 'skip'

export interface ImportProgress {
  /** Nothing is stored yet: the rows are read, and looked for among the memos that are there. */
  isPreparing: boolean
  current: number
  total: number
  mediaCurrent: number
  mediaTotal: number
}

export interface LocalImportOptions {
  /** For rows whose content is not markup yet. */
  render?: (text: string) => string
  /** The rows are the client's own memos, and stay as long as they are. */
  isOwnExport?: boolean
  getMediaBlobByPath?: FindFile
  /** So many memos are stored at a time, together or not at all. */
  batchSize?: number
  resolveDuplicateStrategy(counts: {
    duplicatedCount: number
    totalCount: number
  }): Promise<DuplicateStrategy>
  shouldCancel?: () => boolean
  onProgress?: (progress: ImportProgress) => void
}

const emptyResult = () => ({
  imported: 0,
  /** Without text and attachments. */
  skipped: 0,
  failed: 0,
  duplicated: 0,
  shortened: 0,
  /** Attachments that did not arrive, or arrived without their transcript. */
  missingMedia: 0,
  cancelled: false,
})

export type LocalImportResult = ReturnType<typeof emptyResult>

/** Files that are missing or damaged are left out, as they are from the stored memo. */
async function sizesOf(mediaRefs: readonly ImportMediaRef[], findFile?: FindFile): Promise<number[]> {
  const sizes: number[] = []
  for (const { path } of mediaRefs) {
    const found = await findFile?.(path).catch(() => null)
    if (found) sizes.push(found.blob.size)
    await breathe()
  }
  return sizes
}

async function candidatesOf(
  rows: readonly ParsedRow[],
  { render, isOwnExport, getMediaBlobByPath }: LocalImportOptions,
  isCancelled: () => boolean,
  onProgress: (share: number) => void,
): Promise<ImportCandidate[]> {
  const now = environment.clock.now()
  const order = { isDayFirst: startsWithDay(rows.map(({ created_at }) => created_at)) }
  const candidates: ImportCandidate[] = []
  for (const row of rows) {
    const { content, created_at, created_at_long, edited_at_long, slug: origin, mediaRefs = [] } = row
    if (isCancelled()) break
    if (candidates.length % BATCH_SIZE === 0) onProgress(candidates.length / rows.length)
    const date = normalizeImportDate(created_at, now, order)
    const moment = created_at_long ?? (date ? formatDateToLong(date) : 0)
    const isUndated = !(moment > 0 && moment < todayLong(now))
    const isMarkup = !render
    const texts = isOwnExport ? ownPartsOf(content) : [shorten(content, { isMarkup })]
    const [beginning, ...rest] = render ? texts.map(render) : texts
    const candidate: ImportCandidate = {
      content: beginning!,
      created_at_long: isUndated ? todayLong(now) : moment,
      // The beginning of a long one reads otherwise than all of it: it is known by name alone.
      edited_at_long: rest.length ? undefined : edited_at_long,
      isUndated,
      origin,
      mediaRefs: mediaRefs.slice(0, MOST_ATTACHMENTS),
      attachmentSizes: mediaRefs.length ? () => sizesOf(mediaRefs, getMediaBlobByPath) : undefined,
      isShortened: (!isOwnExport && isTooLong(content, isMarkup)) || mediaRefs.length > MOST_ATTACHMENTS,
    }
    const parts = rest.map((content, place): ImportCandidate => ({
      ...candidate,
      content,
      origin: origin && `${origin}_${place + 2}`,
      partOf: candidate,
      mediaRefs: [],
      attachmentSizes: undefined,
      isShortened: false,
    }))
    candidates.push(candidate, ...parts)
    await breathe()
  }
  return candidates
}

async function store(
  candidates: readonly ImportCandidate[],
  result: LocalImportResult,
  isCancelled: () => boolean,
  { getMediaBlobByPath, onProgress, batchSize = BATCH_SIZE }: LocalImportOptions,
) {
  const mediaTotal = candidates.reduce((sum, { mediaRefs }) => sum + mediaRefs.length, 0)
  const progress = {
    isPreparing: false,
    current: 0,
    total: candidates.length,
    mediaCurrent: 0,
    mediaTotal,
  }
  const report = () => onProgress?.({ ...progress })

  async function filesOf({ mediaRefs }: ImportCandidate): Promise<MemoFile[]> {
    const files: MemoFile[] = []
    for (const [place, reference] of mediaRefs.entries()) {
      if (isCancelled()) break
      progress.mediaCurrent++
      const { file, isWhole } = await uploadMedia(reference, getMediaBlobByPath)
      if (file) files.push(file)
      if (!isWhole) {
        result.missingMedia++
        log('media upload failed', { memo: progress.current + 1, media: place + 1, path: reference.path })
      }
      report()
    }
    return files
  }

  report()
  for (let start = 0; start < candidates.length; start += batchSize) {
    const batch: NewMemo[] = []
    let shortened = 0
    for (const candidate of candidates.slice(start, start + batchSize)) {
      const { content, created_at_long, slug, mediaRefs, isShortened } = candidate
      const index = progress.current + 1
      if (index % LOGGED_EVERY === 1)
        log('memo processing', { index, total: progress.total, media: mediaRefs.length })
      // Without the service or the export the memo is left for a second run. Stored now, it would stay without its
      // attachments.
      const files = mediaRefs.length
        ? await filesOf(candidate).catch((error: Error) =>
            log('memo import failed', { index, message: error.message }),
          )
        : []
      if (isCancelled()) return
      progress.current++
      if (!files) result.failed++
      else if (!content && !files.length) result.skipped++
      else
        batch.push({
          content,
          created_at_long,
          files,
          file_ids: files.map(({ id }) => id),
          ...(slug && { slug, fake_slug: slug }),
        })
      if (files && isShortened) shortened++
      if (index % LOGGED_EVERY === 0 || index === progress.total)
        log('memo imported progress', { imported: result.imported, processed: index, ...progress })
    }
    const { imported, error } = await DBUtil.addMemosBatchForImport(batch, { chunkSize: batchSize })
    if (error) {
      console.error('[labs-import] batch insert failed', { chunk: start / batchSize + 1 }, error)
      result.failed += batch.length + progress.total - progress.current
      return
    }
    // A list that was short or empty shows that there is more now; all of it is read at the end.
    if (imported && !result.imported) eventBus.emit('memo-list-updated')
    result.imported += imported
    result.shortened += shortened
    report()
  }
}

/** Nothing when the user cancels. The work then ends by itself, and nobody waits for it. */
async function unlessCancelled<Answer>(
  isCancelled: () => boolean,
  work: Promise<Answer>,
): Promise<Answer | undefined> {
  let isOver = false
  async function cancelled() {
    while (!isOver && !isCancelled()) await sleep(LOOK_FOR_CANCEL_EVERY_MS)
    return undefined
  }
  return Promise.race([work, cancelled()]).finally(() => (isOver = true))
}

export async function importLocally(
  rows: readonly ParsedRow[],
  options: LocalImportOptions,
): Promise<LocalImportResult> {
  const result = emptyResult()
  const isCancelled = () => (result.cancelled ||= options.shouldCancel?.() ?? false)
  const media = rows.reduce((sum, { mediaRefs = [] }) => sum + mediaRefs.length, 0)
  log('import start', { memos: rows.length, media })
  const nothingYet = { current: 0, total: rows.length, mediaCurrent: 0, mediaTotal: media }
  function prepared(share: number) {
    // A search that nobody waits for any more goes on to its end.
    if (!result.cancelled)
      options.onProgress?.({ isPreparing: true, ...nothingYet, current: Math.floor(share * rows.length) })
  }
  prepared(0)
  let candidates = await candidatesOf(rows, options, isCancelled, (share) => prepared(share / 2))
  log('import phase: dedup')
  const hasCaughtUp = await unlessCancelled(isCancelled, catchUp())
  if (hasCaughtUp === false) throw new ImportProblem('notCaughtUp')
  const start = performance.now()
  log('dedup start')
  const search = () => DBUtil.findTwins(candidates, options.isOwnExport, (share) => prepared((1 + share) / 2))
  const found = hasCaughtUp && (await unlessCancelled(isCancelled, search()))
  if (!found) return result
  const duplicates = new Map<object, string>(found)
  for (const candidate of candidates) {
    const { partOf } = candidate
    const known = partOf?.origin && duplicates.get(partOf)
    // It is still there in one piece.
    if (known && known === partOf.origin) duplicates.set(candidate, known)
  }
  result.duplicated = duplicates.size
  log('dedup finish', { duplicated: duplicates.size, ms: Math.round(performance.now() - start) })
  if (duplicates.size) {
    const strategy = await options.resolveDuplicateStrategy({
      duplicatedCount: duplicates.size,
      totalCount: candidates.length,
    })
    if (strategy === 'cancel') {
      log('import cancelled by duplicate strategy')
      return { ...result, cancelled: true }
    }
    if (strategy === 'all') duplicates.clear()
  }
  candidates = await leadLinks(candidates, duplicates, environment.clock.now())
  log('import phase: process memos')
  await timed('importMemo', () => store(candidates, result, isCancelled, options))
  if (result.imported) {
    eventBus.emit('memo-list-updated')
    log('import phase: trigger sync')
    DBUtil.sync(true)
  }
  log('import finished', result)
  return result
}
