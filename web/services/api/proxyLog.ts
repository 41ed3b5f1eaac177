import type { ClientEnvironment, PageState } from '../environment'

/**
 * Notes how a request of the desktop client leaves the machine. When somebody's proxy swallows requests,
 * their log shows it.
 */
export function logProxyPolicy(
  { host, log }: ClientEnvironment,
  page: PageState,
  { method, address }: { method: string; address: string },
  kind = 'renderer',
): void {
  if (host.kind !== 'desktop') return
  const disableSystemProxy = page.preference('disableSystemProxy') !== false
  const proxyMode = disableSystemProxy ? 'direct' : 'system'
  // Texts of the user may stand in the query.
  const [url] = address.split('?')
  log.info(`[ProxyPolicy] request:${kind}`, { disableSystemProxy, proxyMode, method, url })
}
