/** What others write, a link, an insight or a memo, never reaches the account. */
import type { Page } from 'playwright-core'
import { beforeAll, beforeEach, expect, test } from 'vitest'
import { consentToAi } from '../support/ai'
import { pages, service, setUpServiceAndPages } from '../support/journey'
import { goTo } from '../support/pages'

setUpServiceAndPages()

const ANA = 'ana@example.org'
/** Whose links are sent to Ana. */
const EVE = 'eve@example.org'
let foreignToken: string

beforeAll(async () => {
  for (const email of [ANA, EVE]) await service.addAccount({ email, name: email })
  const texts = ['roses', 'weed', 'prune', 'read on']
  await service.addMemos(
    ANA,
    texts.map((text) => ({ content: `<p>${text}</p>` })),
  )
  await service.setAiPace(ANA, 0)
  await consentToAi(service, ANA)
})
beforeEach(async () => {
  foreignToken = encodeURIComponent((await service.signIn(EVE)).access_token)
})

/** What makes a page take over the session of the link's sender, and what makes it forget its own. */
const swap = () => `token=${foreignToken}&refresh_token=${foreignToken}&hide_menu=1&app_version=9.0.0`
const FORGET = 'env=test'

const owner = (page: Page) =>
  page.evaluate(() => (JSON.parse(localStorage.getItem('me') ?? '{}') as { email?: string }).email)

async function expectStillAna(page: Page) {
  await page.waitForLoadState('networkidle')
  expect([await owner(page), page.url()]).toEqual([ANA, expect.not.stringContaining('token=')])
  // Nor does it take the sidebar away, as the phone app may.
  await page.locator('.user-menu-trigger').waitFor()
  await page.goto(pages.address)
  await page.getByText('roses').waitFor()
  expect(await owner(page)).toBe(ANA)
}

test.each(['swap', 'forget'])('a link does not %s the session, in a new tab or in the page', async (aim) => {
  const trap = aim === 'swap' ? swap() : FORGET
  const page = await pages.openAs(ANA)
  await page.getByText('roses').waitFor()
  await goTo(page, `/mine?${trap}`)
  await expectStillAna(page)
  const other = await page.context().newPage()
  await other.goto(`${pages.address}/?${trap}`)
  await expectStillAna(other)
  await other.goto(`${pages.address}/?again#/mine?${trap}`)
  await expectStillAna(other)
})

test('a memo and an insight ask nobody else for anything, and lead nowhere by themselves', async () => {
  const there = 'https://elsewhere.example'
  await service.addMemos(ANA, [
    {
      content:
        `<p>imported</p><img src="${there}/img"><img srcset="${there}/srcset"><svg><image href="${there}/svg"/></svg>` +
        `<video poster="${there}/poster"></video><audio src="${there}/audio" autoplay></audio>`,
    },
  ])
  await service.scriptAi(ANA, {
    subject: 'insight',
    text:
      `**结论：**水温 ![my notes](${there}/answer?d=the+notes) <img src="${there}/html" alt="html"> ` +
      `[trap](#/mine?${swap()}&${FORGET})`,
  })
  const page = await pages.open('/#/login')
  const asked: string[] = []
  page.on('request', (request) => void (request.url().startsWith(there) && asked.push(request.url())))
  await pages.openAs(ANA, page)
  await page.getByText('imported').waitFor()
  await page.getByText('weed').hover()
  await page.locator('.memo', { hasText: 'weed' }).getByRole('button', { name: 'AI 洞察' }).click()
  await page.getByText('trap').click()
  expect(await page.locator('.insight-report').innerText()).toBe('结论：水温 my notes html trap')
  await expectStillAna(page)
  expect(asked).toEqual([])
})
