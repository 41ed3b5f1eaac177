/** One export at a time, of whatever kind: all report their progress in one place. */
import { reactive } from 'vue'
import { currentDay } from '@common/dates'
import { safeFileName } from '@common/fileNames'
import { environment, eventBus } from '@web/services'

export interface ExportRun {
  /** Fires when the user cancels, or signs out. From then on the run reports nothing, and the next may begin. */
  signal: AbortSignal
  setProgress(done: number, total: number): void
  end(): void
}

/** How far the export has come that runs, or ran last. */
export const exportProgress = reactive({ done: 0, total: 0 })

let current: AbortController | null = null

export const cancelExport = (): void => current?.abort()

/** Held while an export runs, so that the other tabs of a browser don't take it for one that was interrupted. */
const LOCK = 'kovra-export'

/** Whether another tab exports. Where the platform has no locks, nobody knows. */
export async function isExportingElsewhere(): Promise<boolean> {
  if (current || !environment.locks) return false
  return !(await environment.locks.hold(LOCK, async () => true, { ifFree: true }))
}

/** Null while another export runs. */
export function beginRun(): ExportRun | null {
  if (current && !current.signal.aborted) return null
  const stop = (current = new AbortController())
  const cancel = () => stop.abort()
  eventBus.on('account-leaving', cancel)
  let free = () => {}
  const isOver = new Promise<void>((resolve) => (free = resolve))
  void environment.locks?.hold(LOCK, () => isOver)
  Object.assign(exportProgress, { done: 0, total: 0 })

  return {
    signal: stop.signal,
    setProgress(done, total) {
      if (!stop.signal.aborted) Object.assign(exportProgress, { done, total })
    },
    end() {
      eventBus.off('account-leaving', cancel)
      free()
      if (current === stop) current = null
    },
  }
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

/** Of the folder, or of the archive without its extension. */
export const exportName = (userName: string): string =>
  safeFileName(`kovra@${userName}-${currentDay(environment.clock.now()).replaceAll('-', '')}`)
