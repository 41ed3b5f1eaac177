import { isSecondaryWindowUrl, isStandaloneUrl } from '@common/pages/windowRoutes'

/** Only the ordinary pages of the main window talk to the service about memos. */
export const isSyncingPage = (address: string): boolean =>
  !isStandaloneUrl(address) && !isSecondaryWindowUrl(address)
