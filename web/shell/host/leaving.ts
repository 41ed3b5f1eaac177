import { isSecondaryWindowUrl } from '@common/pages/windowRoutes'
import { host } from '@web/services'

/** The host then closes the user's windows and forgets their pictures. It hears the main window, on whatever page. */
export function tellHostOfLeaving(): void {
  if (!isSecondaryWindowUrl(location.href)) host.send('appUser', '')
}
