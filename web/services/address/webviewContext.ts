/**
 * The service's phone app shows pages of ours in a web view. What they need to know stands in the page's address, and
 * the page remembers it for as long as the tab lives. Anywhere else these parameters mean nothing.
 */
import { parseJson } from '@common/checks'
import { compareDottedVersions } from '@common/versions'
import type { ClientEnvironment } from '../environment'
import { getUrlQuery, type PageQuery } from './query'

const CONTEXT_KEY = 'kovra_app_webview_context'
const FIELDS = ['app_version', 'platform', 'env', 'hide_menu'] as const

/** From this version on the app leaves renewing the token to the page. */
const RENEWING_PAGES_SINCE = '5.6.4'

export type WebviewContext = Partial<Record<(typeof FIELDS)[number], string>>

type Place = Pick<ClientEnvironment, 'sessionStorage' | 'pageAddress' | 'userAgent' | 'isInPhoneApp'>

const contextOf = (query: PageQuery): WebviewContext =>
  Object.fromEntries(FIELDS.filter((field) => query[field]).map((field) => [field, query[field]]))

const hasWebviewContext = (context: WebviewContext): boolean =>
  Boolean(context.hide_menu && context.app_version)

export function persistWebviewContext({ sessionStorage, pageAddress }: Place): void {
  const context = contextOf(getUrlQuery(pageAddress()))
  if (hasWebviewContext(context)) sessionStorage.setItem(CONTEXT_KEY, JSON.stringify(context))
}

export function readWebviewContext({ isInPhoneApp, sessionStorage, pageAddress }: Place): WebviewContext {
  if (!isInPhoneApp) return {}
  const kept = parseJson(sessionStorage.getItem(CONTEXT_KEY)) as WebviewContext | undefined
  return { ...kept, ...contextOf(getUrlQuery(pageAddress())) }
}

export const isInAppWebview = (place: Place): boolean => hasWebviewContext(readWebviewContext(place))

export const getWebviewAppVersion = (place: Place): string =>
  readWebviewContext(place).app_version ?? /KovraApp\/([\d.]+)/.exec(place.userAgent)?.[1] ?? ''

/** Whether the phone app, not the page, renews the token. */
export function isPassthroughWebview(place: Place, hasRefreshToken: boolean): boolean {
  if (!isInAppWebview(place)) return false
  return !hasRefreshToken || compareDottedVersions(getWebviewAppVersion(place), RENEWING_PAGES_SINCE) < 0
}

/** The address with what the phone app's web view needs to know there too. */
export function appendWebviewContext(place: Place, address: string): string {
  const context = readWebviewContext(place)
  if (!hasWebviewContext(context)) return address
  const [page = '', ...route] = address.split('#')
  const missing = FIELDS.filter((field) => context[field] && !new RegExp(`[?&]${field}=`).test(page))
  if (missing.length === 0) return address
  const added = missing.map((field) => `${field}=${encodeURIComponent(context[field] ?? '')}`).join('&')
  const joint = !page.includes('?') ? '?' : /[?&]$/.test(page) ? '' : '&'
  return [page + joint + added, ...route].join('#')
}
