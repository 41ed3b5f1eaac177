/*
 * Tells phones and tablets by the iOS check or an Android user agent.
 */
import { isIOS } from '@web/services'

export const isMobile = (): boolean => isIOS() || /android/i.test(navigator.userAgent)
