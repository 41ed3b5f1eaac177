/** What an export lacks, and why one failed, in words for the user. */
import { translate } from '@web/shell/i18n'

export interface Shortfall {
  /** How many memos it holds. */
  memos: number
  missingFiles: number
  /** Some of those found no room. */
  isDiskFull?: boolean
  /** The service has memos that this device has never seen. */
  isFirstSyncOpen: boolean
}

/** Empty when nothing is missing. */
export function describeShortfall({ memos, missingFiles, isDiskFull, isFirstSyncOpen }: Shortfall): string {
  return [
    isFirstSyncOpen && translate('export.incomplete.firstSync', { count: memos }),
    missingFiles && isDiskFull && translate('export.incomplete.diskFull'),
    missingFiles && translate('export.incomplete.files', { count: missingFiles }),
  ]
    .filter(Boolean)
    .join(' ')
}

function wordsOf(error: unknown): string {
  const { name, message } = (error ?? {}) as Partial<Error>
  return `${name} ${message}`
}

export const isLackOfRoom = (error: unknown): boolean => /ENOSPC|EDQUOT|QuotaExceeded/.test(wordsOf(error))

/** Null for an error that says nothing to the user. `memos` is how many were to be written. */
export function describeRefusal(error: unknown, memos: number): string | null {
  if (isLackOfRoom(error)) return translate('export.diskFull', { count: memos })
  if (/EACCES|EPERM|EROFS|EISDIR|NotAllowed|NoModification|REFUSED/.test(wordsOf(error)))
    return translate('export.writeRefused', { count: memos })
  return null
}
