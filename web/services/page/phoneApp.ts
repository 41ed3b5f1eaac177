/**
 * The service's phone app shows some pages in its web view. It offers them a bridge, and calls a function of
 * theirs to tell them something.
 */
import { isRecord, parseJson } from '@common/checks'
import { getUrlQuery, mergeQuery, type RouteQuery } from '../address/query'
import { appendWebviewContext, isInAppWebview } from '../address/webviewContext'
import { environment } from '../pageServices'
import { detectNativePlatform, hasNativeBridge, type PhonePlatform, phoneWindow } from './nativeBridge'
import { isDevelopmentHost } from './platform'

/** Tells the phone app something. Anywhere else nobody hears it. */
export const postToPhoneApp = (action: string, content: unknown = ''): void =>
  void postNativeBridgeMessage({ action, content })

const queryOf = (route: RouteQuery) => mergeQuery(environment.pageAddress(), route)

/** On which phone the page runs, "web" on none. The address knows better than the bridge. */
export function resolvePlatform(route: RouteQuery = {}): {
  platform: PhonePlatform | 'web' | ''
  fromQuery: boolean
} {
  const named = queryOf(route).platform?.toLowerCase()
  if (!named) return { platform: detectNativePlatform() || 'web', fromQuery: false }
  const known = (['ios', 'android', 'web'] as const).find((platform) => named.includes(platform))
  return { platform: known ?? '', fromQuery: true }
}

/** Whether the address asks the page to draw under the phone's status bar. */
export function isImmersive(route: RouteQuery = {}): boolean {
  const { dialog, immersive_status_bar, theme = '' } = queryOf(route)
  return dialog !== '1' && (immersive_status_bar === '1' || ['dark', 'transparent'].includes(theme))
}

/** The same for pages that do so wherever there is a bridge. */
export const isImmersiveLayout = (route: RouteQuery = {}): boolean =>
  isImmersive(route) || (hasNativeBridge() && queryOf(route).dialog !== '1')

export function isNativeAppWebview(): boolean {
  const { immersive_status_bar, platform } = getUrlQuery(location.search)
  return hasNativeBridge() || immersive_status_bar === '1' || platform === 'android'
}

/** Where a link to the feedback form leads, and in which window it opens. */
export function feedbackLink(): { href: string; target: '_blank' | null } {
  const path = '/mine?source=feedback'
  if (environment.host.kind === 'desktop')
    return { href: (environment.configuration.webAddress ?? '') + path, target: '_blank' }
  return isInAppWebview(environment)
    ? { href: appendWebviewContext(environment, path), target: null }
    : { href: path, target: '_blank' }
}

/** A developer looks at a page as the phone app would show it. */
function isBridgeDebugPreview(route: RouteQuery = {}): boolean {
  const { preview, debug_bridge } = queryOf(route)
  return isDevelopmentHost() && (preview === 'app' || debug_bridge === '1')
}

function bridgePlatform(route: RouteQuery = {}): PhonePlatform | '' {
  const { platform } = resolvePlatform(route)
  if (platform === 'ios' || platform === 'android') return platform
  return isBridgeDebugPreview(route) ? 'ios' : ''
}

export const canUseNativeBridge = (route: RouteQuery = {}): boolean =>
  (hasNativeBridge() && bridgePlatform(route) !== '') || isBridgeDebugPreview(route)

/** Answers whether the phone app has the message. Where it hasn't, the caller must do without it. */
export function postNativeBridgeMessage(message: { action: string; content: unknown }): boolean {
  const { webkit, nativeBridge } = phoneWindow()
  const ofIos = webkit?.messageHandlers?.nativeBridge
  try {
    if (isDevelopmentHost()) environment.log.info('[nativeBridgeOutbound]', bridgePlatform(), message.action)
    if (ofIos) ofIos.postMessage(message)
    else if (nativeBridge?.postMessage) nativeBridge.postMessage(JSON.stringify(message))
    else return isBridgeDebugPreview()
    return true
  } catch (error) {
    environment.log.error('[nativeBridgeOutbound] postMessage error', error)
    return false
  }
}

type InboundHandler = (content: unknown) => void

const handlers = new Map<string, Set<InboundHandler>>()

/** Hears what the phone app sends under one name, until the answered function is called. */
export function registerInboundHandler(action: string, handler: InboundHandler): () => void {
  phoneWindow().nativeBridgeWebDispatch = dispatch
  const ofAction = handlers.get(action) ?? new Set()
  handlers.set(action, ofAction.add(handler))
  return () => ofAction.delete(handler)
}

function dispatch(message: unknown): void {
  const { action, content } = readMessage(message)
  const ofAction = handlers.get(action ?? '')
  if (!ofAction?.size)
    return environment.log.warn('[nativeBridgeWebInbound] no handler for action', action ?? message)
  for (const handler of ofAction)
    try {
      handler(content)
    } catch (error) {
      environment.log.error('[nativeBridgeWebInbound] handler error', action, error)
    }
}

/** The app sends an object, or its JSON text. */
function readMessage(message: unknown): { action?: string; content?: unknown } {
  const given = typeof message === 'string' ? parseJson(message) : message
  return isRecord(given) ? given : {}
}
