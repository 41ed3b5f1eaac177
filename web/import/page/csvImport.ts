/** A folder with a CSV file and its pictures: they are uploaded, and the file goes to the user and to the service. */
import { defineStore } from 'pinia'
import { ref, shallowRef } from 'vue'
import type { MemoImportTask } from '@common/import/task'
import { DBUtil } from '@web/data'
import { snackbarService } from '@web/kit'
import { saveFile } from '@web/services'
import { useRootStore } from '@web/store'
import { confirmStart, describeProblem, pageText, runAlone } from '../dialogue'
import { type CsvFolderPayload, nameWithFileIds, readCsvFolder } from '../engine/csvFolder'
import { pickDirectory } from '../engine/folders'
import { type CsvImageUploadResult, prepareCsvFolderImages } from '../engine/imageUpload'
import { countsOf, csvBlobWithBom, pollImportTask } from '../engine/importTask'
import { type CsvFolderCode, CsvFolderProblem } from '../engine/problems'

/**
 * The phases follow one another in this order. 'submit' has no counts, because the service has not
 * yet answered with a task.
 */
type CsvProgress =
  | { phase: 'upload'; current: number; total: number }
  | { phase: 'submit' }
  | { phase: 'import'; current: number; total: number; task: MemoImportTask }

/**
 * The `Record` over the codes makes the compiler ask for a text whenever a code is added.
 */
const PROBLEM_TEXTS: Record<CsvFolderCode, string> = {
  NO_CSV: 'csvNoCsv',
  MULTIPLE_CSV: 'csvMultipleCsv',
  EMPTY_CSV: 'csvEmpty',
  PARSE_CSV_FAILED: 'csvParseFailed',
  MISSING_COLUMNS: 'csvMissingColumns',
}

/**
 * Keyed by the status of the finished task. `process` looks it up with `!`, so every status at
 * which polling can end uncancelled needs an entry.
 */
const ENDING_TEXTS: Record<string, string> = {
  failed: 'csvImportFailed',
  completed_with_errors: 'csvImportFinishedWithErrors',
  completed: 'csvImportFinished',
}

/**
 * A problem with a `cause` is described by `describeProblem`, as the fixed text would hide what
 * lay beneath it. The general text stands in when no description comes out.
 */
const mapCsvParseError = (error: unknown): string =>
  error instanceof CsvFolderProblem && !error.cause
    ? pageText(PROBLEM_TEXTS[error.code], { columns: error.missingColumns.join(', ') })
    : describeProblem(error) || pageText('csvParseFailed')

const { show } = snackbarService

export const useCsvImportStore = defineStore('csvImport', () => {
  const csvParsedPayload = shallowRef<CsvFolderPayload | null>(null)
  const csvParseError = ref('')
  const isParsing = ref(false)
  /** Null while nothing runs. */
  const csvProgress = shallowRef<CsvProgress | null>(null)
  const csvResult = shallowRef<(CsvImageUploadResult & { importTask?: MemoImportTask }) | null>(null)
  // A plain variable, as nothing on screen depends on it; the upload and the polling both ask for
  // it through `shouldCancel`.
  let csvCancelRequested = false
  const shouldCancel = () => csvCancelRequested

  function clearCsvParsedData() {
    csvParsedPayload.value = csvResult.value = null
    csvParseError.value = ''
  }

  async function onCsvFolderClick() {
    // A rejected pick counts as no folder, and an earlier parsed folder then stays, because
    // clearing comes after this check.
    const folder = await pickDirectory().catch(() => null)
    if (!folder) return
    clearCsvParsedData()
    isParsing.value = true
    try {
      csvParsedPayload.value = await readCsvFolder(folder)
      show(pageText('csvParseSuccess', { count: csvParsedPayload.value.rowCount }))
    } catch (error) {
      csvParseError.value = mapCsvParseError(error)
      show(`${pageText('csvParseFailed')}: ${csvParseError.value}`)
    } finally {
      isParsing.value = false
    }
  }

  /** Answers what the user is told. */
  async function process(payload: CsvFolderPayload): Promise<string> {
    // Pictures go first, because the CSV is built from the rows that this step gives back, not
    // from `payload.rows`.
    const upload = await prepareCsvFolderImages(payload.rows, payload.getFileByPath, {
      shouldCancel,
      onProgress: (progress) => (csvProgress.value = progress),
    })
    // Set before the check for cancelling, so the counts of the upload can still be seen after a
    // cancelled run.
    csvResult.value = upload
    // Cancelling up to here means that no file is saved and no task is submitted.
    if (shouldCancel()) return pageText('csvCancelled')

    const [file, name] = [csvBlobWithBom(upload.rows), nameWithFileIds(payload)]
    // Saved before submitting, so the user has the file even when the service fails.
    saveFile(file, name)
    csvProgress.value = { phase: 'submit' }
    const { task, cancelled } = await pollImportTask(file, name, {
      shouldCancel,
      // A `total_count` of 0 gives way to the number of uploaded rows: with 40 rows the progress
      // starts at 0 of 40, not 0 of 0.
      onProgress: (task) =>
        (csvProgress.value = {
          phase: 'import',
          current: countsOf(task).done,
          total: task.total_count || upload.rowCount,
          task,
        }),
    })
    csvResult.value = { ...upload, importTask: task }
    // The service has made the memos, so the local data must be synced; this is done after a
    // cancelled or failed task too, as part of the rows may be in.
    DBUtil.sync(true)
    return pageText(cancelled ? 'csvCancelled' : ENDING_TEXTS[task.status]!, countsOf(task))
  }

  const startCsvProcess = () =>
    runAlone(async () => {
      // Held from here on, so a folder chosen or cleared while the dialog is open does not change
      // what is sent.
      const payload = csvParsedPayload.value
      if (!payload) return
      if (!useRootStore().isOnLine) return void show(pageText('onlineOnly'))
      const title = pageText('csvConfirmTitle', {
        count: payload.rowCount,
        imageCount: payload.uniqueImageCount,
      })
      if (!(await confirmStart(title, pageText('csvConfirmContent'), pageText('csvStartProcess')))) return
      // An earlier cancel or `$reset` leaves the flag raised; without this line the new run would
      // stop at its first check.
      csvCancelRequested = false
      csvResult.value = null
      try {
        show(await process(payload))
      } catch (error) {
        console.error('[labs-import-csv] process failed', error)
        show(`${pageText('csvProcessFailed')}: ${describeProblem(error)}`)
      } finally {
        csvProgress.value = null
      }
    })

  // Only raises the flag: the run ends when it next asks `shouldCancel`.
  const cancelCsvProcess = () => void (csvCancelRequested = true)

  // Written by hand, since Pinia gives setup stores no `$reset` of their own.
  function $reset() {
    cancelCsvProcess()
    clearCsvParsedData()
  }

  return {
    csvParsedPayload,
    csvParseError,
    isParsing,
    csvProgress,
    csvResult,
    onCsvFolderClick,
    clearCsvParsedData,
    startCsvProcess,
    cancelCsvProcess,
    $reset,
  }
})
