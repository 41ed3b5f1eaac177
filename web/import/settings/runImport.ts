/** The imports that the settings start. They tell how they go by the snackbar, and answer whether the input is used up. */
import type { CsvRow } from '@common/import/csv'
import { percentageOf } from '@common/numbers'
import { DBUtil } from '@web/data'
import { snackbarService } from '@web/kit'
import { useRootStore } from '@web/store'
import { askAboutDuplicates, describeProblem, paneText } from '../dialogue'
import { formatImportRows, isTooLong } from '../engine/content'
import {
  type CsvFolderPayload,
  hasFullFormatColumns,
  IMPORT_IMAGES_PER_MEMO,
  nameWithFileIds,
} from '../engine/csvFolder'
import { prepareCsvFolderImages } from '../engine/imageUpload'
import { countsOf, csvBlobWithBom, pollImportTask } from '../engine/importTask'
import { importLocally, type ParsedRow } from '../engine/localImport'

/**
 * A single table or a folder with pictures. `prepare` tells them apart by `fileName` and the
 * settings by `folderName`, so neither shape may take on the other's field.
 */
export type CsvInput = { rows: CsvRow[]; fileName: string; doubtfulLine?: string } | CsvFolderPayload

/** The settings have closed by then. */
const SUMMARY_DELAY_MS = 500

const { show, update, hide } = snackbarService

/** A lasting snackbar. It comes back when another one has taken its place. */
function progressNotice() {
  // Empty until the first `tell`, whose `update` then finds nothing to change and so leads to
  // `show`.
  let id = ''
  return {
    tell(key: string, rightText = '') {
      const notice = { message: paneText(key), rightText, duration: 0 }
      if (!update(id, notice)) id = show(notice)
    },
    // Belongs in a `finally`: with duration 0 the notice would otherwise stay after a failure.
    end: () => hide(id),
  }
}

/** Of the further counts, by the keys of their texts, only those above 0 are told. */
function showSummary(imported: number, further: Record<string, number>): void {
  // An empty array vanishes in `flatMap`, so { importFailed: 0, shortened: 2 } gives one piece.
  // `limit` goes to every text because the hint about pictures names it.
  const pieces = Object.entries(further).flatMap(([key, count]) =>
    count ? paneText(key, { count, limit: IMPORT_IMAGES_PER_MEMO }) : [],
  )
  const message = [paneText('importComplete', { count: imported }), ...pieces].join('，')
  setTimeout(() => show({ message, duration: pieces.length ? 8000 : null }), SUMMARY_DELAY_MS)
}

export const tellOfTruncatedImages = (count: number): void =>
  void (count && show(paneText('imageTruncatedHint', { limit: IMPORT_IMAGES_PER_MEMO, count })))

/**
 * Writes the rows from the client. A cancelled or failed run answers false, so the caller keeps
 * the input for another try.
 */
export async function importRows(
  rows: readonly ParsedRow[],
  { isMarkdown = false, isOwnExport = false } = {},
): Promise<boolean> {
  const notice = progressNotice()
  try {
    // The Markdown code is loaded only when the rows need it.
    const { imported, failed, shortened, cancelled } = await importLocally(rows, {
      render: isMarkdown ? (await import('../sources/markdown')).createMarkdownImport() : undefined,
      isOwnExport,
      resolveDuplicateStrategy: ({ duplicatedCount: count }) =>
        askAboutDuplicates(paneText('duplicateContent', { count })),
      // Preparing is told as a percentage, importing as a count such as 3/40.
      onProgress: ({ isPreparing, current, total }) =>
        isPreparing
          ? notice.tell('preparing', `${percentageOf(current, total)}%`)
          : notice.tell('importing', `${current}/${total}`),
    })
    if (!cancelled) showSummary(imported, { importFailed: failed, shortened })
    return !cancelled
  } catch (error) {
    console.error('[import] import failed', error)
    show(describeProblem(error) || paneText('serverImportFailed'))
    return false
  } finally {
    notice.end()
  }
}

/**
 * Decides by the columns of the first row alone. Full rows keep their columns and get an empty
 * `file_ids` where it is missing; others are cut down to content and creation time.
 */
function rowsToSend(rows: readonly CsvRow[]): CsvRow[] {
  if (hasFullFormatColumns(Object.keys(rows[0] ?? {})))
    return formatImportRows(rows).map((row) => ({ ...row, file_ids: row.file_ids ?? '' }))
  // Rows whose content is missing or only white space are left out, so a table of blank rows ends
  // in the parse error of the caller.
  const written = rows.filter(({ content }) => content?.trim())
  return formatImportRows(
    written.map(({ content = '', created_at = '' }) => ({ content, created_at })),
    true,
  )
}

/**
 * Sends a table to the service and waits for its task. Whatever goes wrong is thrown inside the
 * `try`, so every failure is told by the one `catch` and answers false.
 */
export async function importDefaultCsvViaV2(input: CsvInput): Promise<boolean> {
  const root = useRootStore()
  const notice = progressNotice()

  // Gives both kinds of input the same fields, so the steps after it need not tell them apart.
  async function prepare() {
    // A lone table brings no pictures, hence the zeros. The name ends in one lower-case ending:
    // both 'notes.CSV' and 'notes' become 'notes.csv'.
    if ('fileName' in input)
      return {
        rows: rowsToSend(input.rows),
        failed: 0,
        truncatedImageRefs: 0,
        name: `${input.fileName.replace(/\.csv$/i, '')}.csv`,
      }
    const upload = await prepareCsvFolderImages(input.rows, input.getFileByPath, {
      enforceImageLimits: true,
      prepareImages: true,
      formatContent: true,
      userSettings: root.user_settings,
      // Without pictures `total` is 0 and no notice about uploading appears.
      onProgress: ({ current, total }) => total && notice.tell('uploadingImages', `${current}/${total}`),
    })
    return { ...upload, name: nameWithFileIds(input) }
  }

  try {
    if (!root.isOnLine) throw new Error(paneText('offline'))
    const { rows, name, failed: imageUploadFailed, truncatedImageRefs } = await prepare()
    if (!rows.length) throw new Error(paneText('parseError'))
    notice.tell('submitting')
    // No `shouldCancel` is passed, so this import cannot be cancelled from here.
    const { task } = await pollImportTask(csvBlobWithBom(rows), name, {
      onProgress: (task) =>
        notice.tell('importing', `${countsOf(task).done}/${task.total_count || rows.length}`),
    })
    if (task.status === 'failed') throw new Error(paneText('serverImportFailed'))
    DBUtil.sync(true)
    const { success, skipped, failed } = countsOf(task)
    // Counted over the input as given, since `rows` have already been formatted. With no success
    // it is 0 and drops out of the summary.
    const shortened = success && input.rows.filter(({ content }) => isTooLong(content)).length
    showSummary(success, {
      serverSkipped: skipped,
      importFailed: failed,
      imageUploadFailed,
      imageTruncatedHint: truncatedImageRefs,
      shortened,
    })
    return true
  } catch (error) {
    show(describeProblem(error) || paneText('serverImportFailed'))
    return false
  } finally {
    notice.end()
  }
}
