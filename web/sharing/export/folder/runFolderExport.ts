/** Writes all memos into a folder: first the page with their texts, then the attachments, month by month. */
import { defineStore } from 'pinia'
import { DBUtil } from '@web/data'
import { messageBoxConfirm, snackbarService } from '@web/kit'
import { host } from '@web/services'
import { translate } from '@web/shell/i18n'
import { useRootStore } from '@web/store'
import { AttachmentFetcher, type Attachment } from '../attachments'
import { ExportDocument } from '../exportDocument'
import { beginRun, exportName, exportProgress, untilCancelled, type ExportRun } from '../exportRun'
import { openMemoSource } from '../memoSource'
import { htmlForm } from '../page/exportPage'
import { describeRefusal, describeShortfall } from '../shortfall'
import { FolderExportProgress } from './folderProgress'
import { isFolderExportSupported, pickExportFolder } from './writers'

const GIB = 1024 ** 3
/** The most that the missing attachments of one month may weigh. */
const MAX_EXPORT_SIZE = { desktop: 10 * GIB, browser: 2 * GIB }

const say = (key: string) => translate(`pages.LabsExport.${key}`)

/** The run outlasts its page. */
export const useFolderExportStore = defineStore('folderExport', {
  state: () => ({
    isExporting: false,
    /** What the last run left undone, for as long as the user hasn't begun another. */
    notice: '',
  }),
})

type Ending = { kind: 'complete' | 'empty' | 'dismissed' } | { kind: 'unfinished'; message: string }

async function exportToFolder({ signal, setProgress }: ExportRun, continueExport: boolean): Promise<Ending> {
  if (!isFolderExportSupported()) throw new Error('UNSUPPORTED_BROWSER')
  const userName = useRootStore().me?.name
  if (!userName) throw new Error('INVALID_STORE_STATE')
  // Nothing slow may come before the dialog: a browser opens it only right after a click.
  if (!(await DBUtil.getMemoCount()) && (await DBUtil.hasFirstLoadEnded())) return { kind: 'empty' }
  const name = (continueExport && FolderExportProgress.getDirName()) || exportName(userName)
  const writer = await pickExportFolder(name, signal)
  if (!writer) return { kind: 'dismissed' }
  signal.throwIfAborted()

  const source = await openMemoSource(null, signal)
  const page = new ExportDocument(htmlForm, userName, source.total)
  if (!continueExport) {
    // From earlier that day, or from another account of the same name: it may hold what is nowhere else by now.
    const isTaken = await untilCancelled(writer.fileExists(page.name), signal)
    if (isTaken && !(await untilCancelled(messageBoxConfirm(say('replace')), signal)))
      return { kind: 'dismissed' }
    FolderExportProgress.cleanup()
  }
  FolderExportProgress.setDirName(name)

  /** The attachments of each memo that has some. */
  const months = new Map<string, Attachment[][]>()
  let done = 0
  for await (const memos of source.pages()) {
    page.add(memos)
    for (const { created_at, attachments } of memos) {
      const month = created_at.slice(0, 7)
      if (attachments.length) (months.get(month) ?? months.set(month, []).get(month)!).push(attachments)
      else done++
    }
    setProgress(done, source.total)
  }
  await untilCancelled(writer.writeBlob(page.name, page.finish()), signal)

  const fetcher = new AttachmentFetcher(
    {
      has: (path) => writer.fileExists(path),
      take: (from, path) =>
        from instanceof Blob ? writer.writeBlob(path, from) : writer.writeStreamFromUrl(from, path),
    },
    signal,
  )
  const report = (count: number) => {
    if (signal.aborted) return
    setProgress(count, page.count)
    FolderExportProgress.updateProgress(count, page.count)
  }
  report(done)
  for (const memos of months.values()) {
    const absent = await fetcher.absent(memos.flat())
    const size = absent.reduce((sum, { file }) => sum + (file.size ?? 0), 0)
    if (size > MAX_EXPORT_SIZE[host.kind]) throw new Error('SIZE_EXCEEDED')
    await fetcher.fetch(memos, absent, () => report(++done))
  }
  signal.throwIfAborted()
  const { missing, isDiskFull } = fetcher
  const message = describeShortfall({ ...source, memos: page.count, missingFiles: missing.size, isDiskFull })
  return message ? { kind: 'unfinished', message } : { kind: 'complete' }
}

function failureText(error: unknown): string {
  const { message } = (error ?? {}) as Partial<Error>
  if (message === 'UNSUPPORTED_BROWSER') return say('unsupportedBrowser')
  if (message === 'SIZE_EXCEEDED') return translate('export.error')
  const { total } = exportProgress
  return (total && describeRefusal(error, total)) || say('failed')
}

export async function runFolderExport({ continueExport = false } = {}): Promise<void> {
  const run = beginRun()
  if (!run) return void snackbarService.warning(translate('export.busy'))
  const store = useFolderExportStore()
  store.$patch({ isExporting: true, notice: '' })
  // The page is idle at once, and hears no more of this run: the next may have begun by its end.
  run.signal.addEventListener('abort', () => (store.isExporting = false))

  const ending = await exportToFolder(run, continueExport).catch((error): Ending => {
    if (!run.signal.aborted) console.error('Folder export failed:', error)
    return { kind: 'unfinished', message: failureText(error) }
  })
  run.end()
  if (run.signal.aborted) return
  store.isExporting = false
  if (ending.kind === 'empty') snackbarService.warning(say('noMemos'))
  if (ending.kind === 'unfinished') {
    store.notice = ending.message
    snackbarService.error(ending.message)
  }
  if (ending.kind === 'complete') {
    FolderExportProgress.cleanup()
    run.setProgress(0, 0)
    snackbarService.success(say('success'))
  }
}
