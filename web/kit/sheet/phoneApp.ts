import { environment } from '@web/services'
import { getUrlQuery } from '@web/services/address/query'

/**
 * Whether the phone app shows this page in a frame of its own, with its own title and menus. Anybody can write an address
 * that says so: elsewhere it would only take the ways out away.
 */
export const isInPhoneApp = (): boolean =>
  // Unbound in the test of a single view.
  Boolean((environment as typeof environment | undefined)?.isInPhoneApp) &&
  getUrlQuery(location.href).hide_menu === '1'
