import type { Page } from 'playwright-core'
import { beforeEach, expect, test } from 'vitest'
import { setUpJourneys } from '../support/journey'

const journey = setUpJourneys()
let home: Page

beforeEach(async () => {
  home = await journey.open(['<p>#garden roses</p>', '<p>#work/plan meeting</p>'])
  await home.getByText('meeting').waitFor()
})

const sidebar = () => home.getByRole('complementary', { name: '侧边栏' })
const route = () => home.evaluate(() => location.hash.slice(1))

test('the address says what the list shows, also when the user goes back', async () => {
  await home.locator('.tag', { hasText: 'garden' }).click()
  await home.getByText('meeting').waitFor({ state: 'detached' })
  expect(await route()).toBe('/mine?tag=garden')
  await home.reload()
  await home.getByText('roses').waitFor()
  expect(await home.getByText('meeting').count()).toBe(0)

  await home.keyboard.press('Control+Shift+F')
  await home.getByText('meeting').waitFor()
  expect(await route()).toBe('/mine')
  await home.goBack()
  await home.getByText('meeting').waitFor({ state: 'detached' })
  await home.goBack()
  await home.getByText('meeting').waitFor()
})

test('the sidebar is as wide as the user made it, and away until they want it back', async () => {
  const handle = home.getByRole('separator', { name: '侧边栏宽度' })
  const { x, width } = (await handle.boundingBox())!
  await home.mouse.move(x + width / 2, 400)
  await home.mouse.down()
  await home.mouse.move(x - 300, 400, { steps: 4 })
  await home.mouse.up()
  await handle.press('ArrowRight')
  await home.reload()
  await expect.poll(() => handle.getAttribute('aria-valuenow')).toBe('240')

  await home.keyboard.press('Control+\\')
  await sidebar().waitFor({ state: 'detached' })
  await home.reload()
  await home.getByText('meeting').waitFor()
  expect(await sidebar().count()).toBe(0)
  await home.getByRole('button', { name: '显示侧边栏' }).click()
  await sidebar().waitFor()
})

test('in a narrow window the sidebar comes as a drawer, and gives the focus back', async () => {
  await home.setViewportSize({ width: 700, height: 800 })
  await sidebar().waitFor({ state: 'detached' })
  const opener = home.getByRole('button', { name: '显示侧边栏' })
  await opener.click()
  await sidebar().waitFor()
  await home.keyboard.press('Escape')
  await sidebar().waitFor({ state: 'detached' })
  expect(await opener.evaluate((element) => element === document.activeElement)).toBe(true)

  // One that was open when the window grew doesn't lie over the page when it is narrow again.
  await opener.click()
  await sidebar().waitFor()
  await home.setViewportSize({ width: 1280, height: 800 })
  await opener.waitFor({ state: 'detached' })
  await home.setViewportSize({ width: 700, height: 800 })
  await opener.waitFor()
  await sidebar().waitFor({ state: 'detached' })
})

test('a memo that the address names opens over the list, once', async () => {
  const [memo] = await journey.service.memos(journey.email)
  await home.goto(`${journey.pages.address}/#/mine?memo_id=${memo!.slug}`)
  await home.reload()
  const sheet = home.getByRole('dialog')
  await sheet.getByText('roses').waitFor()
  await home.keyboard.press('Escape')
  await sheet.waitFor({ state: 'detached' })
  await expect.poll(route).toBe('/mine')
})

test('leaving the home page and coming back leaves no second pair of ears', async () => {
  await home.evaluate(() => (location.hash = '#/forgetpassword'))
  await sidebar().waitFor({ state: 'detached' })
  await home.goBack()
  await sidebar().waitFor()
  await home.keyboard.press('Control+\\')
  await sidebar().waitFor({ state: 'detached' })
  await home.keyboard.press('Control+\\')
  await sidebar().waitFor()
})

test('the announcement of the first start waits for an open menu, and whoever closes it meets no second notice', async () => {
  await home.addInitScript(() => {
    if (!localStorage.getItem('single_memo_insight_announce_seen'))
      localStorage.removeItem('device:agent_entry_explained')
  })
  await home.reload()
  await home.locator('.user-menu-trigger').click()
  const entry = home.getByRole('menuitem', { name: '退出' })
  await entry.waitFor()
  await home.evaluate(() => new Promise((resolve) => setTimeout(resolve, 1000)))
  expect(await entry.isVisible()).toBe(true)
  expect(await home.getByRole('button', { name: '我知道了' }).count()).toBe(0)

  await home.keyboard.press('Escape')
  const announcement = home.getByRole('dialog', { name: '从首页和 Agent 开聊' })
  await announcement.getByText('首页显示 Agent 入口').waitFor()
  await home.keyboard.press('Escape')
  await announcement.waitFor({ state: 'detached' })
  const seen = () =>
    home.evaluate(() => [
      localStorage.getItem('single_memo_insight_announce_seen'),
      JSON.parse(localStorage.getItem('device:agent_entry_explained')!).length,
    ])
  expect(await seen()).toEqual(['1', 1])
})

test('a sheet that arrives late takes no keys from whoever has begun to write', async () => {
  const text = 'written while the review was loading '.repeat(6).trim()
  const editor = home.locator('.ProseMirror')
  const hasWritten = () => expect.poll(() => editor.textContent()).toContain('written')
  await home.route(/DailyReviewSheet.*\.js/, (route) => hasWritten().then(() => route.continue()))
  const review = home.getByRole('button', { name: '每日回顾', exact: true })
  await review.click()
  await editor.click()
  await home.keyboard.type(text, { delay: 5 })
  await expect.poll(() => editor.textContent()).toBe(text)
  await review.click()
  await home.getByRole('dialog').waitFor()
})
