/** Signing out loads the page anew. What the user should still read is said by the sign-in page. */
import { snackbarService } from '@web/kit'
import { environment } from '@web/services'

const KEY = 'kovra_farewell'

export const leaveFarewell = (message: string): void => environment.sessionStorage.setItem(KEY, message)

export function sayFarewell(): void {
  const message = environment.sessionStorage.getItem(KEY)
  environment.sessionStorage.removeItem(KEY)
  if (message) snackbarService.success(message)
}
