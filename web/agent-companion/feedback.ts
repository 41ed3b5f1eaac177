import { isRecord, isText } from '@common/checks'
import { snackbarService } from '@web/kit'
import type { Failed, Refused } from '@web/services'

const WARNING_MS = 1800
const SUCCESS_MS = 1500

/** The service's own words go before ours. */
export function messageOf(outcome: Refused | Failed, fallback: string): string {
  const body = outcome.kind === 'refused' ? outcome : outcome.body
  if (!isRecord(body)) return fallback
  const message = (isRecord(body.error) && body.error.message) || body.message
  return isText(message) && message ? message : fallback
}

export const warn = (message: string, duration = WARNING_MS): void =>
  void snackbarService.show({ message, type: 'warning', duration, closable: false })

export const confirmDone = (message: string): void =>
  void snackbarService.show({ message, type: 'success', duration: SUCCESS_MS, closable: false })
