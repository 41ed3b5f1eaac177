/**
 * Says what a link means. Links come from other programs and from the texts of the service, so nothing in
 * them is trusted: what they may do is decided where they are opened.
 */
import type { AppLink, LinkKind } from './appLink'

const ANNUAL_REPORT_PATHS = ['/2025-annual-report', '/annual-report-2025', '/2025_annual_report']
/** Pages of the client that any link may open. */
const PAGE_PATHS = ['/agent-help', '/import_desc']

/** Reads links that name no site. No answer depends on it. */
const RELATIVE_TO = 'https://relative.invalid'

const BLOCKED = /^(javascript|data|vbscript):/i
const MINI_PROGRAM = /^kovra:\/\/wxlaunchminiprogramreq/i
const AGENT = /^kovra:\/\/(\.\/)?agent(?=$|[/?#])/i

type Query = Record<string, string>

/** Pairs without a value count for nothing. */
const readQuery = (text: string): Query =>
  Object.fromEntries([...new URLSearchParams(text)].filter(([, value]) => value !== ''))

const normalizeLinkPath = (path: string): string => (path.length > 1 ? path.replace(/\/$/, '') : path) || '/'

function decoded(text: string): string {
  try {
    return decodeURIComponent(text)
  } catch {
    return text
  }
}

/** The address that a link to the phone app's web view shows. It may stand there without being encoded. */
const innerUrlOf = (text: string, query: Query): string =>
  query.url || decoded(/[?&]url=(.*)$/is.exec(text)?.[1] ?? '')

/** Scheme, host, path and parameters. A route behind "#/" goes over the path before it. */
function readAddress(text: string) {
  const query = readQuery(/\?([^#]*)/.exec(text)?.[1] ?? '')
  const isReadable = URL.canParse(text, RELATIVE_TO)
  if (!isReadable) return { scheme: '', host: '', path: normalizeLinkPath(text.split('?')[0]!), query }
  const { protocol: scheme, hostname, pathname, search, hash } = new URL(text, RELATIVE_TO)
  const [route = '', routeQuery = ''] = hash.startsWith('#/') ? hash.slice(1).split('?') : [pathname]
  return {
    scheme,
    host: hostname.toLowerCase(),
    path: normalizeLinkPath(route),
    query: { ...query, ...readQuery(search), ...readQuery(routeQuery) },
  }
}

/** Null for an empty text. */
export function parseAppLink(text: string, ownHosts: readonly string[] = []): AppLink | null {
  const href = text.trim()
  if (!href) return null
  if (BLOCKED.test(href)) return { kind: 'blocked', href, path: '', query: {} }

  const address = readAddress(href)
  const { scheme, host, query } = address
  const link = (kind: LinkKind, path: string, more?: Partial<AppLink>): AppLink => ({
    kind,
    href,
    path,
    query,
    ...more,
  })
  if (MINI_PROGRAM.test(href)) return link('miniprogram', '')

  let { path } = address
  if (scheme === 'kovra:') {
    const names = (name: string) => host === name || path === `/${name}`
    if (names('webview')) return link('webview', '/webview', { innerUrl: innerUrlOf(href, query) })
    if (names('notify')) return link('memo', '/notify', { slug: query.memo_slug || query.memo_id || '' })
    if (names('notifications')) return link('notifications', '/notifications')
    if (names('agent') || AGENT.test(href)) {
      const isTask = query.cron_execution_id && !query.conversation_id && !query.session_id
      return link(isTask ? 'agent_cron' : 'agent_chat', 'kovra://agent')
    }
    if (host && host !== '.') path = normalizeLinkPath(`/${host}${path === '/' ? '' : path}`)
  }
  if (path === '/index.html' && query.source) path = '/mine'

  if (path === '/mine' || path === '/#/mine') return link('mine_source', '/mine')
  if (ANNUAL_REPORT_PATHS.includes(path)) return link('annual_report', path)
  if (path === '/cognitive-map') return link('cognitive_map', path)
  if (PAGE_PATHS.includes(path)) return link('spa', path)
  if (path.startsWith('/labs/')) return link('labs', path)

  const isWeb = /^(https?:)?\/\//i.test(href)
  if (isWeb && scheme.startsWith('http'))
    return link(ownHosts.includes(host) ? 'kovra_http' : 'external', path, {
      httpUrl: href.startsWith('//') ? `https:${href}` : href,
    })
  if (scheme === 'kovra:') return link('unknown_kovra', path)
  return link(href.startsWith('/') ? 'relative' : 'unknown', path)
}
