// Opens and leaves each page many times, and tells what that leaves behind: `npm run bench -- visits`. Nodes and listeners
// must be none. Some 10 KB a visit are the browser's own: compiled code and its records of the page's speed.
import { EMAIL, withOwnService } from './ownService.mjs'

const HOME = '#/mine'
/** The first visits fill caches, which may stay. */
const FIRST_VISITS = 20
const VISITS = 100

/** Main views, then pages of their own. Those for visitors, and those that lead elsewhere at once, are left out. */
const PAGES = [
  ...['recycle', 'gallery', 'notify', 'search', 'rarode', 'stat'].map((source) => `#/mine?source=${source}`),
  '#/mine?tag=work',
  ...[
    'labs/agent-weixin',
    'labs/agent-intro',
    'labs/agent-skill',
    'labs/agent-chat-icons',
    'labs/agent-chat',
  ],
  ...['agent-help', 'labs/import', 'import_desc', 'labs/export', 'labs/images', 'feedback', 'app-guide'],
  ...['login_devices', 'ios-shortcuts', '2025-annual-report', 'zivo', 'tray'],
].map((path) => (path.startsWith('#') ? path : `#/${path}`))

async function measure(devtools) {
  // What only weak references hold may take a second round.
  for (let round = 0; round < 3; round++) await devtools.send('HeapProfiler.collectGarbage')
  const { metrics } = await devtools.send('Performance.getMetrics')
  const valueOf = (name) => metrics.find((metric) => metric.name === name).value
  return { nodes: valueOf('Nodes'), listeners: valueOf('JSEventListeners'), bytes: valueOf('JSHeapUsedSize') }
}

/** Goes to a page and back to the home page, each time until what it shows stands still. */
const visit = ([address, home]) => {
  const settled = async () => {
    const frame = () => new Promise((resolve) => requestAnimationFrame(resolve))
    for (let calm = 0, before = 0; calm < 6; before = document.getElementsByTagName('*').length) {
      await frame()
      calm = before === document.getElementsByTagName('*').length ? calm + 1 : 0
    }
  }
  return (async () => {
    for (const hash of [address, home]) {
      location.hash = hash
      await settled()
    }
  })()
}

export default async function measureVisits({ engines, report, only = null, visits = VISITS }) {
  if (!engines.includes('chromium')) return
  await withOwnService(async (service, pages) => {
    await service.addMemos(
      EMAIL,
      Array.from({ length: 40 }, (_, index) => ({ content: `<p>#work note ${index}</p>` })),
    )
    for (const address of only ?? PAGES) {
      const page = await pages.openAs(EMAIL)
      await page.locator('.memo-card').first().waitFor()
      const devtools = await page.context().newCDPSession(page)
      await devtools.send('Performance.enable')
      const goOften = async (times) => {
        for (let count = 0; count < times; count++) await page.evaluate(visit, [address, HOME])
        return measure(devtools)
      }
      const before = await goOften(FIRST_VISITS)
      const after = await goOften(visits)
      const left = (name) => Math.round((100 * (after[name] - before[name])) / visits) / 100
      report({
        name: `a visit to ${address} leaves`,
        visits,
        nodes: left('nodes'),
        listeners: left('listeners'),
        bytes: left('bytes'),
      })
      await page.context().close()
    }
  })
}
