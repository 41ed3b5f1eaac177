import { openableScheme } from '@common/outsideLinks'
import { environment, host } from '../pageServices'

/** Whether keys and texts should be those of a Mac. */
export const isMac = (): boolean => /mac/i.test(navigator.userAgent)

export const isIOS = (): boolean => /iphone|ipad/i.test(navigator.userAgent)

/** On macOS the window has no title bar: its buttons lie over the top left corner of the page. */
export const hasWindowButtons = (): boolean =>
  // Unbound in the test of a single view.
  (host as typeof host | undefined)?.kind === 'desktop' && host.shared.system === 'mac'

/** HarmonyOS, where the desktop client runs too. */
export const isOhos = (): boolean => host.shared.system === 'ohos'

/** Opens an address outside the client, in the user's browser for instance. What could do harm there stays closed. */
export function openLink(address: string): void {
  const whole = address.startsWith('//') ? `https:${address}` : address
  if (openableScheme(whole)) host.send('openUrl', whole)
  else console.warn('This address is not opened:', address)
}

/**
 * Whether to show the aids of the client's developers. The address says nothing about that: whoever runs the
 * client in a browser of their own opens it at the loopback address too.
 */
export const isDevelopmentHost = (): boolean =>
  import.meta.env.DEV || environment.configuration.trialAddresses !== undefined

/** For what scripts move. Style sheets ask for themselves. */
export const prefersReducedMotion = (): boolean =>
  window.matchMedia?.('(prefers-reduced-motion: reduce)').matches ?? false
