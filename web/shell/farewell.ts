/** Whoever leaves an account loads the page anew. What they should still read is said by the sign-in page. */
import { isRecord, isText, parseJson } from '@common/checks'
import { snackbarService } from '@web/kit'
import { environment } from '@web/services'

const KEY = 'kovra_farewell'
/** The page has only just come, and the eye is on its form. */
const SHOWN_MS = 8000

export const leaveFarewell = (message: string, type: 'success' | 'warning' = 'success'): void =>
  environment.sessionStorage.setItem(KEY, JSON.stringify({ message, type }))

export function sayFarewell(): void {
  const farewell = parseJson(environment.sessionStorage.getItem(KEY))
  environment.sessionStorage.removeItem(KEY)
  if (!isRecord(farewell) || !isText(farewell.message)) return
  const type = farewell.type === 'warning' ? 'warning' : 'success'
  snackbarService.show({ message: farewell.message, type, duration: SHOWN_MS })
}
