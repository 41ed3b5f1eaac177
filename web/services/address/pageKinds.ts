/** A page that stands alone, without the client around it, and may be open without a user. */
export const isStandaloneUrl = (address: string): boolean =>
  /annual-report|annual_report|agent-help|\/labs\//.test(address)

/** One of the small windows beside the main one. */
export const isSecondaryWindowRoute = (address: string): boolean =>
  /#\/tray|\/pin_window\/|#\/agent_window/.test(address)

/** Only the ordinary pages of the main window talk to the service about memos. */
export const isSyncingPage = (address: string): boolean =>
  !isStandaloneUrl(address) && !isSecondaryWindowRoute(address)
