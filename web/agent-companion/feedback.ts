/*
 * Shows snackbars that the user can't close: warnings for 1800 ms unless the caller gives another
 * duration, successes for 1500 ms.
 */
import { snackbarService } from '@web/kit'

const WARNING_MS = 1800
const SUCCESS_MS = 1500

export const warn = (message: string, duration = WARNING_MS): void =>
  void snackbarService.show({ message, type: 'warning', duration, closable: false })

export const confirmDone = (message: string): void =>
  void snackbarService.show({ message, type: 'success', duration: SUCCESS_MS, closable: false })
