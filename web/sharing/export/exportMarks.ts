/** Remembers whether the last export from the settings came to its end, so that another way can be offered. */
import { environment } from '@web/services'
import { asNumber, storedValue } from '@web/store'

const startAt = storedValue('exportSheetStartAt', asNumber(0))
const endAt = storedValue('exportSheetEndAt', asNumber(0))

let isRunning = false

export function markExportStarted(): void {
  startAt.write(environment.clock.now())
  endAt.remove()
  isRunning = true
}

export function markExportSucceeded(): void {
  if (isRunning) endAt.write(environment.clock.now())
  isRunning = false
}

export const markExportFailed = (): void => void (isRunning = false)

/** The user called it off, or there was nothing to export: that is no failure. */
export const markExportWithdrawn = (): void => void (isRunning && clearExportMarks())

export function clearExportMarks(): void {
  startAt.remove()
  endAt.remove()
  isRunning = false
}

export function exportSheetState(): 'none' | 'success_pending_cleanup' | 'failed' {
  if (!startAt.read() || isRunning) return 'none'
  return endAt.read() ? 'success_pending_cleanup' : 'failed'
}
