/** The import of the client's own export, with its attachments. It goes on when the user leaves its page. */
import { defineStore } from 'pinia'
import { ref, shallowRef } from 'vue'
import { snackbarService } from '@web/kit'
import { useRootStore } from '@web/store'
import { askAboutDuplicates, confirmStart, describeProblem, pageText, runAlone } from '../dialogue'
import { type KovraExport, readKovraExportFolder, readKovraExportZip } from '../engine/exportReader'
import { pickDirectory } from '../engine/folders'
import { isZip } from '../engine/zip'
import { importLocally, type ImportProgress, type LocalImportResult, log } from '../engine/localImport'

const { show } = snackbarService

type SourceType = 'zip' | 'folder'
/**
 * The source is kept beside the memos only to be logged when the import starts.
 */
type ParsedExport = KovraExport & { sourceType: SourceType; sourceLabel: string }

export const useExportImportStore = defineStore('exportImport', () => {
  const parsedPayload = shallowRef<ParsedExport | null>(null)
  const parseError = ref('')
  const isParsing = ref(false)
  const isImporting = ref(false)
  const importProgress = shallowRef<ImportProgress | null>(null)
  // Filled when a run ends by itself or is cancelled; a run that throws leaves it null.
  const importResult = shallowRef<LocalImportResult | null>(null)
  let cancelRequested = false

  function clearParsedData() {
    parsedPayload.value = importProgress.value = importResult.value = null
    parseError.value = ''
  }

  // Both sources go through here. `read` is a function and not a promise, so reading starts only
  // after the old state is cleared and `isParsing` is set, and its failure lands in the `catch`
  // below.
  async function parse(sourceType: SourceType, sourceLabel: string, read: () => Promise<KovraExport>) {
    clearParsedData()
    isParsing.value = true
    try {
      const payload = await read()
      // Thrown inside the `try`, so an export without memos ends like an unreadable one:
      // `parseError` is set and `parsedPayload` stays null, which keeps `startImport` from
      // running.
      if (!payload.memos.length) throw new Error(pageText(sourceType === 'zip' ? 'emptyZip' : 'emptyFolder'))
      parsedPayload.value = { ...payload, sourceType, sourceLabel }
      show(pageText('parseSuccess', { count: payload.memos.length }))
    } catch (error) {
      parseError.value = describeProblem(error) || pageText('parseFailed')
      show(`${pageText('parseFailed')}: ${parseError.value}`)
    } finally {
      isParsing.value = false
    }
  }

  async function parseZipFile(file: File) {
    // The name is tested first, so the content is looked at only when the ending is missing. An
    // archive with another ending is thus accepted, while a wrongly named .zip fails in the reader
    // and is told as a parse error.
    if (/\.zip$/i.test(file.name) || (await isZip(file)))
      await parse('zip', file.name, () => readKovraExportZip(file))
    else show(pageText('invalidZipType'))
  }

  async function onFolderImportClick() {
    // A dismissed or failed pick ends here, and what was parsed before stays.
    const folder = await pickDirectory().catch(() => null)
    if (folder)
      await parse('folder', folder.name || pageText('folderSource'), () => readKovraExportFolder(folder))
  }

  // Runs after the user has confirmed. The memos are written from the client by `importLocally`,
  // which calls back for attachments, for the user's decision on duplicates, for cancelling and
  // for progress.
  async function importKovraExport({ memos, getMediaBlobByPath }: KovraExport) {
    isImporting.value = true
    // Must be lowered for each run, as `cancelImport` and `$reset` leave it raised.
    cancelRequested = false
    importResult.value = null
    try {
      const result = await importLocally(memos, {
        isOwnExport: true,
        getMediaBlobByPath,
        resolveDuplicateStrategy: (counts) => askAboutDuplicates(pageText('duplicateContent', counts)),
        shouldCancel: () => cancelRequested,
        onProgress(progress) {
          log('progress', progress)
          importProgress.value = progress
        },
      })
      importResult.value = result
      // `cancelled` picks the text and the remaining counts fill it, so a cancelled run also tells
      // how far it came.
      const { cancelled, ...counts } = result
      log(cancelled ? 'import cancelled' : 'import completed', counts)
      show(pageText(cancelled ? 'cancelled' : 'importFinished', counts))
    } catch (error) {
      console.error('[labs-import] import failed', error)
      show(`${pageText('importFailed')}: ${describeProblem(error)}`)
    } finally {
      // `importProgress` keeps its last value here; the next parse or a clearing empties it.
      isImporting.value = false
    }
  }

  const startImport = () =>
    runAlone(async () => {
      // Taken before the dialog, so the import uses the export that the dialog counted, even if
      // another is parsed meanwhile.
      const payload = parsedPayload.value
      if (!payload) return
      if (!useRootStore().isOnLine) {
        log('blocked: offline')
        return void show(pageText('onlineOnly'))
      }
      const { memos, sourceType, sourceLabel } = payload
      // Counts references, not files: two memos that share one picture, one of them with a second
      // picture, give 3.
      const media = memos.reduce((sum, { mediaRefs }) => sum + mediaRefs.length, 0)
      log('import start clicked', { memos: memos.length, media, sourceType, sourceLabel })
      const title = pageText('confirmTitle', { count: memos.length })
      if (await confirmStart(title, pageText('confirmContent'))) await importKovraExport(payload)
      else log('cancelled before import')
    })

  // Takes effect when `importLocally` next asks `shouldCancel`; what it does until then is not
  // interrupted here.
  const cancelImport = () => void (cancelRequested = true)

  // The flag is raised first, so a running import is told to stop before its state is emptied.
  function $reset() {
    cancelImport()
    clearParsedData()
  }

  return {
    parsedPayload,
    parseError,
    isParsing,
    isImporting,
    importProgress,
    importResult,
    parseZipFile,
    onFolderImportClick,
    clearParsedData,
    startImport,
    cancelImport,
    $reset,
  }
})
