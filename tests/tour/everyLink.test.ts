import { setTimeout as sleep } from 'node:timers/promises'
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import type { LinkKind } from '../../web/shell/links/appLink'
import { setUpTour } from './tour'

const tour = setUpTour()

type Outcome = (page: Page) => Promise<unknown>

const sheet: Outcome = (page) => expect.poll(() => page.getByRole('dialog').count()).toBe(2)
const chat: Outcome = (page) => page.getByTestId('agent-chat-panel').waitFor()
const notice: Outcome = (page) => page.locator('[data-name="Snackbar"], .el-message').waitFor()
const route =
  (path: string): Outcome =>
  (page) =>
    page.waitForURL((url) => url.hash === `#${path}`)
const outside =
  (address: string): Outcome =>
  (page) =>
    expect.poll(() => page.evaluate('opened')).toEqual([address])
const nothing: Outcome = async (page) => {
  expect(await page.evaluate('opened')).toEqual([])
  expect(await page.getByRole('dialog').count()).toBe(1)
}

const LINKS: Record<LinkKind, [address: string, outcome: Outcome]> = {
  blocked: ['javascript:opened.push(1)', nothing],
  miniprogram: ['kovra://wxlaunchminiprogramreq?path=home', notice],
  agent_cron: ['kovra://agent?cron_execution_id=none', notice],
  agent_chat: ['kovra://agent', chat],
  notifications: ['kovra://notifications', nothing],
  memo: ['kovra://notify?memo_slug=:slug', sheet],
  webview: ['kovra://webview?url=https%3A%2F%2Finner.example%2F', outside('https://inner.example/')],
  mine_source: ['https://site.example/mine?source=stat&amp;month=2025-03', sheet],
  annual_report: ['/2025-annual-report', sheet],
  cognitive_map: ['/cognitive-map', sheet],
  spa: ['/agent-help', route('/agent-help')],
  labs: ['kovra://labs/import', route('/labs/import')],
  kovra_http: ['http://localhost/page', outside('http://localhost/page')],
  external: ['https://other.example/', outside('https://other.example/')],
  unknown_kovra: ['kovra://nowhere', nothing],
  // The local service has no web site for it.
  relative: ['/somewhere', nothing],
  unknown: ['mailto:ana@example.org', nothing],
}

test.for(Object.entries(LINKS))('a notice links to %s', async ([kind, [address, outcome]]) => {
  const content = `<a href="${address.replace(':slug', tour.slugs[5]!)}">to ${kind}</a>`
  await tour.service.control('POST', 'notices', { email: tour.email, content })
  const page = await tour.open('/mine?source=notifications')
  await page.evaluate(`window.opened = []; window.open = (address) => void opened.push(address)`)
  const link = page.getByText(`to ${kind}`, { exact: true })
  await link.waitFor()
  // The agent's panel is the last of the home page to load.
  await page
    .getByTestId(/^agent-chat-panel(-toggle)?$/)
    .first()
    .waitFor()
  // The sheet is gone before the next page has loaded.
  if (kind === 'spa')
    await page.route('**/assets/*.js', async (request) => (await sleep(300), request.continue()))
  await link.click()
  await outcome(page)
  await tour.inspect(page, `link ${kind}`, { isAudited: false })
})
