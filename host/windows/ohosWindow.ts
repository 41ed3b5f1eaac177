/** What only HarmonyOS offers for a window. Other systems log that they lack it and do nothing. */
import { EnhancedLogger } from '../log/logging'
import type { DesktopWindow } from '../platform/desktop'

const log = new EnhancedLogger('app')
const SIGN_IN_PANEL = { width: 360, height: 480 }

/** Opens the sign-in panel of the system in the middle of the window, and answers what it gives. */
export async function signInWithHuawei(window: DesktopWindow): Promise<unknown> {
  if (!window.openHuaweiSignIn) {
    log.warn('[huaweiAccountLogin] showHuaweiQuickLogin is not a function')
    return undefined
  }
  const { x, y, width, height } = window.state.bounds
  const result = await window.openHuaweiSignIn({
    x: x + Math.round((width - SIGN_IN_PANEL.width) / 2),
    y: y + Math.round((height - SIGN_IN_PANEL.height) / 2),
    ...SIGN_IN_PANEL,
  })
  // The result holds a code that signs in.
  log.info('[huaweiAccountLogin]', { hasResult: Boolean(result) })
  return result
}

/** Keeps the sign-in page out of screenshots. */
export function protectSignIn(window: DesktopWindow, enable: boolean): void {
  log.info('[setContentProtection]', { enable })
  if (!window.setContentProtection(enable)) log.warn('[setContentProtection] failed')
}
