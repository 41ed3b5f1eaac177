import { expect, test } from 'vitest'
import { goTo } from '../support/pages'
import { setUpTour } from './tour'

const tour = setUpTour()

interface Stop {
  path: string
  /** Where it leads, if not to itself. */
  endsAt?: string
  isSignedIn?: boolean
}

const ofUsers = (...paths: string[]): Stop[] => paths.map((path) => ({ path }))
const ofVisitors = (...paths: string[]): Stop[] => paths.map((path) => ({ path, isSignedIn: false }))
const labs = (...tools: string[]) => ofUsers(...tools.map((tool) => `/labs/${tool}`))
const sources = (...names: string[]) => ofUsers(...names.map((name) => `/mine?source=${name}`))

const PAGES: Stop[] = [
  ...ofVisitors('/login', '/register', '/forgetpassword', '/bind_account', '/get_verify_code'),
  ...ofVisitors('/app-guide', '/import_desc', '/agent-help'),
  ...ofUsers('/mine', '/zivo', '/2025-annual-report', '/ios-shortcuts', '/login_devices', '/feedback'),
  ...ofUsers('/integration/grant', '/tray', '/pin_window/:slug', '/agent_window', '/:uid/chat'),
  ...labs('agent-intro', 'agent-chat', 'agent-chat-icons', 'agent-skill', 'agent-weixin'),
  ...labs('migration', 'restore', 'search', 'recorder', 'import', 'export', 'images'),
  ...labs('batch-restore', 'control-char-clean', 'quote-entity-clean'),
  ...sources('wechat', 'stat', 'rarode', 'search&query=a', 'notify', 'recycle', 'noTagMemo'),
]

const OTHER_WAYS: Stop[] = [
  ...ofUsers('/2025_annual_report', '/annual-report-2025', '/annual_report_2025'),
  { path: '/', endsAt: '/mine' },
  { path: '/labs/mirel', endsAt: '/labs/agent-weixin' },
  { path: '/notion_auth', endsAt: '/mine' },
  // These need a host or a site that a browser in front of the local service doesn't have.
  { path: '/apple_login', endsAt: '/login', isSignedIn: false },
  { path: '/razu', endsAt: '/mine' },
  { path: '/desktop/:platform', endsAt: '/mine' },
]

async function visit({ path, endsAt, isSignedIn }: Stop) {
  const address = path
    .replace(':slug', tour.slugs[1]!)
    .replace(':uid', String(tour.account))
    .replace(':platform', 'win-latest')
  const page =
    path === '/:uid/chat' ? await enterOlderChat(address) : await tour.open(address, { isSignedIn })
  await page.locator('#app > *').first().waitFor({ state: 'attached' })
  const pathOf = (text: string) => text.replace(/^.*#|\?.*$/g, '')
  await expect.poll(() => pathOf(page.url())).toBe(endsAt ?? pathOf(address))
  return page
}

/** It is for internal accounts, and the local service has neither those nor its endpoints. */
async function enterOlderChat(address: string) {
  const page = await tour.open('/mine')
  await page.route(/user\/me|v1\/session/, (route) => route.abort())
  await page.addInitScript(
    `localStorage.me = JSON.stringify({ ...JSON.parse(localStorage.me), internal: 1 })`,
  )
  await page.reload()
  await page.locator('.memo-card').first().waitFor()
  await goTo(page, address)
  return page
}

test('the tour knows every path of the router', async () => {
  const page = await visit({ path: '/mine' })
  const paths = await page.evaluate<string[]>(
    `app.__vue_app__.config.globalProperties.$router.getRoutes().map(({ path }) => path)`,
  )
  const known = [...PAGES, ...OTHER_WAYS].map(({ path }) => path).filter((path) => !path.includes('?'))
  expect(paths.sort()).toEqual(known.sort())
})

test.for(PAGES)('$path is sound', async (stop) => tour.inspect(await visit(stop), stop.path))

test.for(OTHER_WAYS)('$path leads to a page', async (stop) =>
  tour.inspect(await visit(stop), stop.path, { isAudited: false }),
)

test.for(PAGES)('$path comes to rest without the service', async (stop) => {
  await tour.stopService()
  await tour.inspect(await visit(stop), `stopped ${stop.path}`, { isAudited: false })
})
