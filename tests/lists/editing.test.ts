/** A memo in which somebody writes stays where it is, with its editor, whatever becomes of it or of its list. */
import type { Locator, Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { consentToAi } from '../support/ai'
import { setUpJourneys } from '../support/journey'
import { syncNow } from '../support/pages'
import { oldMemos } from '../review/memos'

const journey = setUpJourneys()
const edited = '.memo-card.is-editing'

/** Changes the account's memos as another device does. */
async function elsewhere(method: string, path: string, parameters = {}) {
  const { access_token } = await journey.service.signIn(journey.email)
  const answer = await journey.service.call(method, `/api/${path}`, parameters, access_token)
  expect(answer.code).toBe(0)
}
const slugOf = async (text: string) =>
  (await journey.service.memos(journey.email)).find(({ content }) => content.includes(text))!.slug
const remove = (card: Locator) =>
  card.getAttribute('data-slug').then((slug) => elsewhere('DELETE', `v2/memo/${slug}`))

async function edit(card: Locator) {
  await card.hover()
  await card.locator('.memo-more').click()
  await card.page().getByRole('menuitem', { name: '编辑', exact: true }).click()
  await card.page().locator(`${edited} [contenteditable]:focus`).waitFor()
}

/** Writes a word, and on while the other device's changes arrive. Nothing of it is lost, and nothing has moved. */
async function writeMeanwhile(
  page: Page,
  card: Locator,
  change: () => Promise<unknown>,
  arrived: () => Promise<unknown> = async () => {},
) {
  await edit(card)
  await page.keyboard.press('Control+End')
  await page.keyboard.type(' before')
  const editor = await page.$(`${edited} [contenteditable]`)
  const { y } = (await editor!.boundingBox())!
  await change()
  await journey.service.addMemos(journey.email, [{ content: '<p>#phone</p>' }])
  await syncNow(page)
  await page.getByRole('complementary').getByText('phone', { exact: true }).waitFor({ state: 'attached' })
  await page.locator('.sync-button:not(.is-syncing)').waitFor({ state: 'attached' })
  await arrived()
  await page.keyboard.type(' and after')
  expect(await editor!.textContent()).toContain(' before and after')
  expect(Math.abs((await editor!.boundingBox())!.y - y)).toBeLessThan(2)
}

const home = async (memos: Parameters<typeof journey.open>[0] = oldMemos()) => {
  const page = await journey.open(memos)
  await page.locator('.memo-card').nth(3).waitFor()
  return page
}

test('in the daily review', async () => {
  const page = await home()
  await page.getByRole('button', { name: '每日回顾', exact: true }).click()
  const card = page.locator('.review-strip .current .memo-card')
  await writeMeanwhile(page, card, () => remove(card))
})

test('on the page of the daily review', async () => {
  const page = await home()
  await page.evaluate("location.hash = '#/mine?source=notify'")
  const card = page.locator('.stage .memo-card')
  await writeMeanwhile(page, card, () => remove(card))
})

test('among related memos', async () => {
  await consentToAi(journey.service, journey.email)
  const page = await home()
  const card = page.locator('.memo-card', { hasText: 'cup0' })
  await card.hover()
  await card.getByRole('button', { name: '相关笔记' }).click()
  const related = page.locator('.related-memos .memo-card').first()
  await writeMeanwhile(page, related, () => remove(related))
})

test('"Quoted in memo" writes nothing past an open editor', async () => {
  await consentToAi(journey.service, journey.email)
  const page = await home()
  await page.locator('.memo-card', { hasText: 'cup0' }).hover()
  await page.locator('.memo-card', { hasText: 'cup0' }).getByRole('button', { name: '相关笔记' }).click()
  const related = page.locator('.related-memos .memo-card').first()
  await related.waitFor()
  await edit(page.locator('.shown-memo .memo-card'))
  await page.keyboard.press('Control+End')
  await page.keyboard.type(' and more')
  await related.locator('.memo-more').click()
  await page.getByRole('menuitem', { name: '在主笔记中引用' }).click()
  await page.getByText('正在编辑中，请先保存').waitFor()
  await page.locator(`${edited} [contenteditable]`).press('Control+Enter')
  await page.locator(edited).waitFor({ state: 'detached' })
  await expect
    .poll(journey.stored)
    .toContain('<p>#R&amp;D/coffee beans roasted and ground, cup0 and more</p>')
  expect(await journey.stored()).toHaveLength(20)
})

test('in the list of a tag that gets another name', async () => {
  const page = await home(
    Array.from({ length: 60 }, (_, index) => `<p>#garden roses pruned and watered, bed${index}.</p>`),
  )
  await page.goto(`${journey.pages.address}/#/mine?tag=garden`)
  const card = page.locator('.memo-list .memo-card', { hasText: 'bed20.' })
  await card.or(page.locator('.memo-list .memo-card').first()).first().waitFor()
  while (!(await card.count()))
    await page.locator('.home-scroller').evaluate((list) => {
      list.scrollTop += 300
      return new Promise(requestAnimationFrame)
    })
  await writeMeanwhile(
    page,
    card,
    async () => {
      const other = await journey.open()
      await other.getByRole('treeitem', { name: /^garden/ }).click({ button: 'right' })
      await other.getByRole('menuitem', { name: '编辑名称/图标' }).click()
      await other.getByRole('textbox', { name: '标签名称' }).fill('yard')
      await other.keyboard.press('Enter')
      await expect
        .poll(async () => (await journey.stored()).filter((text) => text.includes('yard')))
        .toHaveLength(60)
    },
    () => page.locator('.memo-list .memo-text', { hasText: '#yard' }).first().waitFor(),
  )
})

test('at the second place of the home list, while another memo is pinned', async () => {
  const page = await home()
  await writeMeanwhile(page, page.locator('.memo-list .memo-card').nth(1), async () =>
    elsewhere('POST', `v1/memo/${await slugOf('cup5')}/pin`),
  )
})

test('in sight, while its writer is elsewhere and pins several memos there', async () => {
  const page = await home()
  await edit(page.locator('.memo-list .memo-card').nth(2))
  await page.keyboard.type('x')
  await page.evaluate(() => (document.activeElement as HTMLElement).blur())
  const top = async () => (await page.locator(edited).boundingBox())!.y
  const before = await top()
  for (const text of ['cup5', 'cup6', 'cup7']) await elsewhere('POST', `v1/memo/${await slugOf(text)}/pin`)
  await syncNow(page)
  await page.locator('.pinned-stack .row').nth(2).waitFor({ state: 'attached' })
  await expect.poll(async () => Math.abs((await top()) - before)).toBeLessThan(2)
})

test('while the window becomes so narrow that the memos above take more lines', async () => {
  const text = '<p>roses pruned and watered, before the rain and after it</p>'.repeat(4)
  const page = await home(Array.from({ length: 15 }, (_, index) => `${text}<p>bed${index}.</p>`))
  const card = page.locator('.memo-list .memo-card').nth(3)
  await card.scrollIntoViewIfNeeded()
  await edit(card)
  const place = async () => (await page.locator(`${edited} [contenteditable]`).boundingBox())!.y
  const y = await place()
  await page.setViewportSize({ width: 420, height: 720 })
  await page.locator('.sidebar').first().waitFor({ state: 'detached' })
  await expect.poll(async () => Math.abs((await place()) - y)).toBeLessThan(2)
})

test('in sight, also when only the first line of its card was', async () => {
  const page = await home(Array.from({ length: 8 }, () => '<p>roses pruned and watered</p>'.repeat(5)))
  const card = page.locator('.memo-list .memo-card').nth(3)
  const { y } = (await card.boundingBox())!
  await page.setViewportSize({ width: 1280, height: Math.round(y) + 40 })
  await edit(card)
  const send = page.locator(edited).getByRole('button', { name: /发布笔记/ })
  await expect.poll(async () => (await send.boundingBox())!.y - y).toBeLessThan(40)
})

test('beside another memo, when a narrow window puts it far below that', async () => {
  await consentToAi(journey.service, journey.email)
  const page = await home()
  const card = page.locator('.memo-card', { hasText: 'cup0' })
  await card.hover()
  await card.getByRole('button', { name: '相关笔记' }).click()
  await edit(page.locator('.related-memos .memo-card').nth(4))
  await page.setViewportSize({ width: 480, height: 400 })
  await page.locator('.is-split').waitFor({ state: 'detached' })
  const send = page.locator(edited).getByRole('button', { name: /发布笔记/ })
  await expect.poll(async () => (await send.boundingBox())!.y).toBeLessThan(380)
})
