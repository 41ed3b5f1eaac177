/** One export at a time, of whatever kind: all report their progress in the same fields of the root store. */
import { watch } from 'vue'
import { currentDay } from '@common/dates'
import { safeFileName } from '@common/fileNames'
import { environment, eventBus } from '@web/services'
import { useRootStore } from '@web/store'

export interface ExportRun {
  /** Fires when the user cancels, or signs out. From then on the run reports nothing, and the next may begin. */
  signal: AbortSignal
  setProgress(done: number, total: number): void
  end(): void
}

let current: ExportRun | null = null

/** Null while another export runs. */
export function beginRun(): ExportRun | null {
  if (current && !current.signal.aborted) return null
  const root = useRootStore()
  const stop = new AbortController()
  const cancel = () => stop.abort()
  root.setCancelExport(false)
  const stopWatching = watch(
    () => root.cancelExport,
    (isAsked) => isAsked && cancel(),
    { flush: 'sync' },
  )
  eventBus.on('account-leaving', cancel)

  const run: ExportRun = {
    signal: stop.signal,
    setProgress(done, total) {
      if (stop.signal.aborted) return
      root.setExportProgress(done)
      root.setExportTotal(total)
    },
    end() {
      stopWatching()
      eventBus.off('account-leaving', cancel)
      if (current === run) current = null
    },
  }
  run.setProgress(0, 0)
  return (current = run)
}

/** Rejects as soon as the run is cancelled, whatever becomes of the work. */
export function untilCancelled<Result>(work: Promise<Result>, signal: AbortSignal): Promise<Result> {
  return new Promise((resolve, reject) => {
    const stop = () => reject(signal.reason)
    if (signal.aborted) stop()
    signal.addEventListener('abort', stop)
    work.then(resolve, reject).finally(() => signal.removeEventListener('abort', stop))
  })
}

export const percentageOf = (done: number, total: number): number =>
  total > 0 ? Math.min(Math.round((done / total) * 100), 100) : 0

/** Of the folder, or of the archive without its extension. */
export const exportName = (userName: string): string =>
  safeFileName(`kovra@${userName}-${currentDay(environment.clock.now()).replaceAll('-', '')}`)
