/** Leads an export into one file from the wish to its end, and tells the user truly how it ended. */
import { DBUtil } from '@web/data'
import { snackbarService } from '@web/kit'
import { host, throttle } from '@web/services'
import { translate } from '@web/shell/i18n'
import { useRootStore } from '@web/store'
import { markExportFailed, markExportSucceeded, markExportWithdrawn } from '../exportMarks'
import { beginRun, exportName, type ExportRun } from '../exportRun'
import { openMemoSource } from '../memoSource'
import { describeRefusal, describeShortfall } from '../shortfall'
import { buildExport } from './buildExport'
import { chooseDestination } from './destination'
import { pendingExport, useExportStore, type ExportStatus, type ExportWish } from './exportState'

const PROGRESS_STORED_MS = 500

type Ending =
  | { kind: 'complete' }
  /** Nothing is left to go on with. */
  | { kind: 'withdrawn'; notice?: string }
  | { kind: 'unfinished'; message: string }

async function exportMemos({ format, request }: ExportWish, run: ExportRun): Promise<Ending> {
  const { signal } = run
  const show = (status: ExportStatus) => signal.aborted || (useExportStore().status = status)
  let total = 0
  let done = 0
  const storeProgress = throttle(
    () => signal.aborted || pendingExport.progress.write(done),
    PROGRESS_STORED_MS,
  )
  try {
    show({ kind: 'preparing' })
    const source = await openMemoSource(request, signal)
    total = source.total
    if (!total) {
      const notice = describeShortfall({ ...source, memos: 0, missingFiles: 0 })
      return { kind: 'withdrawn', notice: notice || translate('export.no_memos') }
    }
    const userName = useRootStore().me?.name ?? ''
    const name = `${exportName(userName)}.${format === 'pdf' ? 'pdf' : 'zip'}`
    const destination = await chooseDestination(name, signal)
    if (!destination || signal.aborted) return { kind: 'withdrawn' }

    pendingExport.wish.write({ format, request })
    pendingExport.progress.write(0)
    pendingExport.total.write(total)
    run.setProgress(0, total)
    show({ kind: 'reading' })
    const { content, shortfall } = await buildExport(source, {
      format,
      userName,
      signal,
      onProgress(count) {
        run.setProgress((done = count), total)
        storeProgress()
      },
      onPacking: (share) => show({ kind: 'packing', share }),
    })
    signal.throwIfAborted()
    show({ kind: 'saving', share: 0 })
    await destination(content, (share) => show({ kind: 'saving', share }))

    const message = describeShortfall(shortfall)
    if (message) return { kind: 'unfinished', message }
    // Whether a browser's print dialog has made a file, only the user knows.
    if (format === 'pdf' && host.kind !== 'desktop')
      return { kind: 'withdrawn', notice: translate('export.printHint') }
    return { kind: 'complete' }
  } catch (error) {
    if (signal.aborted) return { kind: 'withdrawn' }
    console.error('Export error:', error)
    return { kind: 'unfinished', message: describeRefusal(error, total) ?? translate('export.failed') }
  } finally {
    storeProgress.cancel()
    if (total && !signal.aborted) pendingExport.progress.write(done)
  }
}

let latest: ExportRun | null = null

export async function runExport(wish: ExportWish): Promise<void> {
  const run = beginRun()
  if (!run) {
    markExportWithdrawn()
    return void snackbarService.warning(translate('export.busy'))
  }
  latest = run
  const store = useExportStore()
  store.hasBegun = true
  // A copy: the caller's lists may change meanwhile, and no worker takes a reactive one.
  const ending = await exportMemos(JSON.parse(JSON.stringify(wish)) as ExportWish, run)
  run.end()
  // A cancelled run may end after the next one has begun.
  if (latest !== run) return

  if (ending.kind === 'unfinished') {
    pendingExport.wish.write(wish)
    store.status = { kind: 'unfinished', message: ending.message }
    markExportFailed()
    return
  }
  pendingExport.forget()
  if (ending.kind === 'withdrawn') {
    store.status = { kind: 'idle' }
    markExportWithdrawn()
    if (ending.notice) snackbarService.warning(ending.notice)
    return
  }
  store.status = { kind: 'complete' }
  markExportSucceeded()
  // A browser still reads the kept files while it saves the download: there they go at the next start.
  if (host.kind === 'desktop') await DBUtil.deleteZipCache()
}
