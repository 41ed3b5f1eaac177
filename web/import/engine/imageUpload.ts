/** Uploads the pictures that the rows of a CSV file name, each once, and writes their ids into the rows. */
import type { CsvRow } from '@common/import/csv'
import { DBUtil, type MemoFile } from '@web/data'
import { createSlidingWindowLimiter } from '@web/services/pacing'
import type { UserSetting } from '@web/store'
import { cutIfTooLong, formatImportRows } from './content'
import { countTruncatedImageRefs, IMPORT_IMAGES_PER_MEMO, splitImageRefs } from './csvFolder'
import { checkImportImage, toNamedFile } from './images'
import type { FindFile } from './paths'

const UPLOAD_RATE_LIMIT = 120
const UPLOAD_RATE_WINDOW_MS = 60_000
const UPLOAD_TIMEOUT_MS = 120_000
const UPLOAD_RETRIES = 1

export interface CsvImageUploadResult {
  rowCount: number
  uniqueTotal: number
  uploaded: number
  /** Not found, or refused by the check. */
  skipped: number
  failed: number
  truncatedImageRefs: number
  cancelled: boolean
  /** With `file_ids`; none when it was cancelled. */
  rows: CsvRow[]
}

export interface ImageUploadOptions {
  enforceImageLimits?: boolean
  /** Checks each picture, and makes it smaller where the user's settings say so. */
  prepareImages?: boolean
  userSettings?: readonly UserSetting[]
  formatContent?: boolean
  onProgress?: (progress: { phase: 'upload'; current: number; total: number }) => void
  shouldCancel?: () => boolean
}

async function uploadImportFileWithRetry(
  file: File,
  waitForApiSlot: () => Promise<void>,
): Promise<MemoFile | null> {
  for (let attempt = 0; attempt <= UPLOAD_RETRIES; attempt++) {
    const signal = AbortSignal.timeout(UPLOAD_TIMEOUT_MS)
    const outcome = await DBUtil.uploadFile({ file, waitForApiSlot, signal }).catch(() => null)
    if (outcome?.kind === 'done') return outcome.data
  }
  return null
}

export async function prepareCsvFolderImages(
  rows: readonly CsvRow[],
  getFileByPath: FindFile,
  {
    enforceImageLimits,
    prepareImages,
    userSettings,
    formatContent,
    onProgress,
    shouldCancel,
  }: ImageUploadOptions = {},
): Promise<CsvImageUploadResult> {
  const limit = enforceImageLimits ? IMPORT_IMAGES_PER_MEMO : Infinity
  const referencesOf = (row: CsvRow) => splitImageRefs(row.images).slice(0, limit)
  const references = [...new Set(rows.flatMap(referencesOf))]
  const total = references.length
  const counts = { uploaded: 0, skipped: 0, failed: 0 }
  const facts = {
    rowCount: rows.length,
    uniqueTotal: total,
    truncatedImageRefs: countTruncatedImageRefs(rows, limit),
  }
  const { acquire } = createSlidingWindowLimiter(UPLOAD_RATE_LIMIT, UPLOAD_RATE_WINDOW_MS)
  const ids = new Map<string, number>()

  async function upload(reference: string): Promise<keyof typeof counts> {
    const found = await getFileByPath(reference)
    if (!found) return 'skipped'
    const file = toNamedFile(found.blob, found.fileName)
    const checked = prepareImages
      ? await checkImportImage(file, { userSettings })
      : { ok: true as const, file }
    if (!checked.ok) return 'skipped'
    const record = await uploadImportFileWithRetry(checked.file, acquire)
    if (record) ids.set(reference, record.id)
    return record ? 'uploaded' : 'failed'
  }

  onProgress?.({ phase: 'upload', current: 0, total })
  for (const [place, reference] of references.entries()) {
    if (shouldCancel?.()) return { ...facts, ...counts, cancelled: true, rows: [] }
    counts[await upload(reference)]++
    onProgress?.({ phase: 'upload', current: place + 1, total })
  }
  const written = () => rows.map((row) => ({ ...row, content: cutIfTooLong(row.content) }))
  const withIds = (formatContent ? formatImportRows(rows) : written()).map((row) => ({
    ...row,
    file_ids: referencesOf(row)
      .flatMap((reference) => ids.get(reference) ?? [])
      .join(),
  }))
  return { ...facts, ...counts, cancelled: false, rows: withIds }
}
