/*
 * Tells the service which installation is calling and what it runs on. The id lives in storage,
 * while platform and client name are worked out from the host and the user agent at each call.
 */
import type { ClientEnvironment } from './environment'

/** The id that this installation shows the service: made once, kept until the storage is cleared. */
export function getDeviceId({ storage, random }: Pick<ClientEnvironment, 'storage' | 'random'>): string {
  const known = storage.getItem('device_id')
  // An empty stored id counts as missing and is replaced.
  if (known) return known
  const id = random.uuid()
  storage.setItem('device_id', id)
  return id
}

type Viewer = Pick<ClientEnvironment, 'host' | 'userAgent'>

export function getDevicePlatform({ host, userAgent }: Viewer): 'Mac' | 'Windows' | 'Web' {
  // The host is asked first, so a browser on a Mac is "Web", not "Mac".
  if (host.kind !== 'desktop') return 'Web'
  if (/macintosh|mac os x/i.test(userAgent)) return 'Mac'
  return /windows/i.test(userAgent) ? 'Windows' : 'Web'
}

/** Browsers name one another in their user agents, so the order decides. */
const BROWSERS: [sign: RegExp, name: string][] = [
  [/micromessenger/i, 'WeChat'],
  [/qqbrowser/i, 'QQBrowser'],
  [/ucbrowser|ubrowser/i, 'UCBrowser'],
  [/lbbrowser/i, 'Liebao'],
  [/metasr|se 2\.x/i, 'Sogou'],
  [/maxthon/i, 'Maxthon'],
  [/bidubrowser|baidubrowser/i, 'BaiduBrowser'],
  [/2345explorer|2345chrome/i, '2345Browser'],
  [/edg\//i, 'Edge'],
  [/opr\/|opera/i, 'Opera'],
  [/vivaldi/i, 'Vivaldi'],
  [/brave/i, 'Brave'],
  [/chrome\//i, 'Chrome'],
  [/safari\//i, 'Safari'],
  [/firefox\//i, 'Firefox'],
  [/msie|trident\//i, 'IE'],
]

export function getClientName({ host, userAgent }: Viewer): string {
  // The first match wins: a user agent with both "Chrome/" and "Edg/" gives "Edge", because that
  // row stands higher.
  if (host.kind !== 'desktop') return BROWSERS.find(([sign]) => sign.test(userAgent))?.[1] ?? 'Other'
  if (userAgent.includes('Mac OS X')) return 'Mac'
  return userAgent.includes('Windows NT') ? 'Windows' : 'Other'
}
