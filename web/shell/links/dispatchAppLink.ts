/** Opens links that come from other programs and from the service's notices. */
import dayjs from 'dayjs'
import { messageNotifier } from '@web/kit'
import { environment, openLink } from '@web/services'
import { features } from '../features'
import { openThread } from '../home/homeCommands'
import { openSourceSheet } from '../home/sources'
import { translate } from '../i18n'
import { pageRouter } from '../router/pageRouter'
import { closeAllSheets, openSheet } from '../sheets'
import type { AppLink } from './appLink'
import { parseAppLink } from './parseAppLink'

export interface OpenLinkOptions {
  /** The address that the browser made of the link; it counts when the text alone means nothing. */
  resolvedHref?: string
}

/** How many web views may stand in each other. */
const MOST_WRAPPERS = 4

const isUnknown = (link: AppLink | null) => !link || link.kind === 'unknown' || link.kind === 'unknown_kovra'

const siteOf = (address: string | undefined) => (address ? [new URL(address).hostname] : [])

const parse = (text: string) => {
  const { webAddress, serviceAddress } = environment.configuration
  return parseAppLink(text, [...siteOf(webAddress), ...siteOf(serviceAddress), 'localhost', '127.0.0.1'])
}

/** Follows a link. Answers whether there was one, whatever came of it. */
export function openAppLink(text: string, { resolvedHref }: OpenLinkOptions = {}): boolean {
  let link = parse(text)
  if (isUnknown(link) && resolvedHref) {
    const resolved = parse(resolvedHref)
    if (!isUnknown(resolved)) link = resolved
  }
  if (link) dispatchAppLink(link)
  return link !== null
}

/** Follows a link that another program gave to the host: to a memo, or to the review of the day. */
export function openDeepLink(text: string): void {
  const link = parse(text)
  const isWelcome = link?.kind === 'memo' || (link?.kind === 'mine_source' && link.query.source === 'notify')
  if (link && isWelcome) dispatchAppLink(link)
}

function dispatchAppLink(link: AppLink, depth = 0): void {
  for (const feature of features) {
    const handler = feature.links?.[link.kind]
    if (handler && handler(link) !== false) return
  }
  switch (link.kind) {
    case 'memo':
      return openThread(link.slug ?? '')
    case 'mine_source':
      return openMineSourceLink(link.query)
    case 'annual_report':
    case 'cognitive_map':
      return openSheet(link.kind)
    case 'spa':
    case 'labs':
      return pushAppRoute(link)
    case 'webview': {
      const inner = /^(https?|kovra):\/\//i.test(link.innerUrl ?? '') && parse(link.innerUrl!)
      if (inner && (inner.kind === 'webview' || /^http/i.test(inner.href)) && depth < MOST_WRAPPERS)
        dispatchAppLink(inner, depth + 1)
      return
    }
    case 'kovra_http':
    case 'external':
      return openLink(link.httpUrl!)
    case 'relative': {
      const { webAddress } = environment.configuration
      return webAddress ? openLink(new URL(link.href, webAddress).href) : undefined
    }
    case 'miniprogram':
      return void messageNotifier.showMessage(
        translate('web_app.homeNotice.link_miniprogram_unsupported'),
        'error',
      )
  }
}

function openMineSourceLink({ source, month }: AppLink['query']): void {
  if (source === 'stat') openSheet('summary', { day: dayjs(month).format('YYYY-MM-DD') })
  else if (source === 'notify') openSheet('daily_review')
  // Where the link stands is open already.
  else if (source && source !== 'notifications') openSourceSheet(source)
}

/** These change whose session the page has, and which service it talks to: no link may do that. */
const KEPT_FROM_LINKS = ['env', 'token', 'refresh_token']

function pushAppRoute({ path, query }: AppLink): void {
  const router = pageRouter()
  const allowed = Object.entries(query).filter(([name]) => !KEPT_FROM_LINKS.includes(name))
  const route = { path, query: Object.fromEntries(allowed) }
  if (router.resolve(route).matched.length === 0) return
  closeAllSheets()
  void router.push(route)
}
