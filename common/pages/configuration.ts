/**
 * What a page must know before its first request. Whoever serves the page writes it into the page as
 * a block of data (`<script type="application/json" id="kovra-configuration">`), so it is there at once.
 */
export interface PageConfiguration {
  /** The service, without a path: "http://127.0.0.1:4610". */
  serviceAddress: string
  /** Signs requests; the service knows the same one. */
  signingSecret: string
  /** Least time between two requests of a sync, in milliseconds. The local service needs none. */
  syncSpacing: { v1: number; v2: number }
  /** How many new or changed memos one request may bring. Only the local service takes more than one. */
  memosPerRequest?: number
  /**
   * Every pull begins so many seconds before the place that the last one reached: within one second, a memo can
   * change after we have read past it. The local service never lets that happen, and needs none.
   */
  pullOverlapSeconds?: number
  /** Trial environments that a page can be switched to. */
  trialAddresses?: { test?: string; pre?: string }
  /** Ids of users who see the makers' tools though their record doesn't say so. */
  internalUsers?: string[]
  /** The web app, for links that open in a browser. */
  webAddress?: string
  /** The help site, with the downloads and the community. Without it nothing leads there. */
  helpSite?: string
  /** The names under which Apple, and WeChat's own browser, know the client. */
  appleClientId?: string
  weChatAppId?: string
  /** The phone app's pages in Apple's store and in a market for Android. Without them nothing offers that app. */
  phoneApp?: { appStore: string; market: string }
  /** Where the service keeps static pages, and the folder of the desktop installers. */
  staticHost?: string
  installerBase?: string
  /** The host name of the web app's beta. */
  stageHost?: string
  /** At other companies, by name: the sites "workbuddy" and "doubao", the shared shortcuts "shortcut-copy" and so on. */
  outsideAddresses?: Record<string, string>
  /** Where tickets and help documents are. Without it the service itself has them, as the local one does. */
  support?: { address: string; signingKey: string }
  /** Where the service keeps the files of memos, if not itself. */
  fileAddresses?: string[]
  /** Where usage events go. Without it none are sent. */
  analytics?: { address: string; signingKey: string }
}

export const CONFIGURATION_ELEMENT_ID = 'kovra-configuration'

/** A value that client and local service share unless a setting says otherwise. It guards nothing by itself. */
export const LOCAL_SIGNING_SECRET = '6f1d0c5b9a7e4823b5c4d7e8f9012a3b'

/** What pages are told when the service runs on this machine. */
export const localConfiguration = (serviceAddress: string): PageConfiguration => ({
  serviceAddress,
  signingSecret: LOCAL_SIGNING_SECRET,
  syncSpacing: { v1: 0, v2: 0 },
  memosPerRequest: 200,
})

/** How to sync with a service that has more than this client to serve. */
const CLOUD_MANNERS = { syncSpacing: { v1: 500, v2: 100 }, memosPerRequest: 1, pullOverlapSeconds: 10 }

export const isOnThisMachine = (serviceAddress: string) => serviceAddress.startsWith('http://127.0.0.1:')

/** Each of these takes both its settings. */
const signedService = (address?: string, signingKey?: string) =>
  address && signingKey ? { address, signingKey } : undefined

/** The settings that count in a window and in a browser alike. `docs/settings.md` tells what each is for. */
export function readPageConfiguration(
  serviceAddress: string,
  environment: Record<string, string | undefined>,
): PageConfiguration {
  const { KOVRA_SERVICE_TEST: test, KOVRA_SERVICE_PRE: pre } = environment
  return {
    ...localConfiguration(serviceAddress),
    ...(!isOnThisMachine(serviceAddress) && CLOUD_MANNERS),
    signingSecret: environment.KOVRA_SIGNING_SECRET ?? LOCAL_SIGNING_SECRET,
    trialAddresses: test || pre ? { test, pre } : undefined,
    internalUsers: environment.KOVRA_INTERNAL_USERS?.split(','),
    webAddress: environment.KOVRA_WEB_APP,
    helpSite: environment.KOVRA_HELP_SITE,
    appleClientId: environment.KOVRA_APPLE_CLIENT_ID,
    outsideAddresses: Object.fromEntries(new URLSearchParams(environment.KOVRA_OUTSIDE_ADDRESSES)),
    support: signedService(environment.KOVRA_SUPPORT, environment.KOVRA_SUPPORT_KEY),
    fileAddresses: environment.KOVRA_FILES?.split(/\s+/).filter((address) => URL.canParse(address)),
    analytics: signedService(environment.KOVRA_ANALYTICS, environment.KOVRA_ANALYTICS_KEY),
  }
}

export const WECHAT_SCRIPT = 'https://res.wx.qq.com/open/js/jweixin-1.6.0.js'

export const isWeChatBrowser = (userAgent = ''): boolean => /micromessenger/i.test(userAgent)

/** Where pictures, sound and video may come from. What a memo or an answer names besides is never asked for. */
export function mediaOrigins({
  serviceAddress,
  trialAddresses = {},
  support,
  fileAddresses = [],
}: PageConfiguration): string[] {
  const addresses = [serviceAddress, ...Object.values(trialAddresses), support?.address, ...fileAddresses]
  return addresses.filter((address) => address !== undefined).map((address) => new URL(address).origin)
}

export interface BrowserTraits {
  userAgent?: string
  /** Tells the browser the digests of the page's parts. The policy names that of the map. */
  importMap?: { text: string; digest: string }
}

/** What a page may load and whom it may call. Only WeChat's own browser may load WeChat's script. */
function contentPolicy(configuration: PageConfiguration, { userAgent, importMap }: BrowserTraits): string {
  const scripts = ["'self'"]
  if (importMap) scripts.push(`'${importMap.digest}'`)
  if (configuration.weChatAppId && isWeChatBrowser(userAgent)) scripts.push(WECHAT_SCRIPT)

  const { serviceAddress, analytics, webAddress } = configuration
  const media = mediaOrigins(configuration).join(' ')
  return [
    "default-src 'none'",
    `script-src ${scripts.join(' ')}`,
    // The map doesn't count for a worker with an address of its own. Ours lie inside other scripts.
    importMap ? 'worker-src blob:' : "worker-src 'self' blob:",
    "style-src 'self' 'unsafe-inline'",
    "font-src 'self' data:",
    `img-src 'self' data: blob: item: ${media}`,
    `media-src 'self' blob: ${media}`,
    // Files that the user gave to the page come from "item:".
    `connect-src 'self' blob: item: ${media} ${analytics?.address ?? ''}`,
    "base-uri 'self'",
    // The one form is that which authorises another program.
    `form-action ${webAddress ?? serviceAddress}`,
  ].join('; ')
}

/** Puts policy and configuration into a built page. */
export function preparePage(
  html: string,
  configuration: PageConfiguration,
  browser: BrowserTraits = {},
): string {
  // "<" must not stand in the data: it could end the block.
  const data = JSON.stringify(configuration).replaceAll('<', '\\u003c')
  const head =
    `<meta http-equiv="Content-Security-Policy" content="${contentPolicy(configuration, browser)}">` +
    (browser.importMap ? `<script type="importmap">${browser.importMap.text}</script>` : '') +
    `<script type="application/json" id="${CONFIGURATION_ELEMENT_ID}">${data}</script>`
  return html.replace(/<head>/i, (start) => start + head)
}
