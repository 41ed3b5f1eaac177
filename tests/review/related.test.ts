import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { consentToAi } from '../support/ai'
import { setUpJourneys } from '../support/journey'
import { syncNow } from '../support/pages'
import { oldMemos } from './memos'

const journey = setUpJourneys()

async function openRelated(page: Page) {
  const card = page.locator('.memo-card', { hasText: 'cup0' })
  await card.hover()
  await card.getByRole('button', { name: '相关笔记' }).click()
}

test('related memos are asked for only after the consent, and "not related" is confirmed once it is stored', async () => {
  const page = await journey.open(oldMemos())
  const asked: string[] = []
  page.on('request', (request) => request.url().includes('/recommended') && asked.push(request.url()))
  await openRelated(page)
  await page.getByRole('dialog').filter({ hasNotText: '笔记详情' }).waitFor()
  await page.keyboard.press('Escape')
  await page.getByText('暂无相关笔记').waitFor()
  expect(asked).toEqual([])

  await consentToAi(journey.service, journey.email)
  await page.reload()
  await openRelated(page)
  const cards = page.locator('.related-memos .memo-card')
  // The first one needs no scrolling, which would close its menu.
  const unwanted = cards.and(page.locator(`[data-slug="${await cards.first().getAttribute('data-slug')}"]`))
  async function markAsUnrelated() {
    await unwanted.locator('.memo-more').click()
    const answered = page.waitForResponse(/recommend_ignore/)
    await page.getByRole('menuitem', { name: '标记为不相关' }).click()
    await answered
  }
  await journey.service.fail({ path: 'recommend_ignore', times: 1, action: 'code', value: -1 })
  await markAsUnrelated()
  await page.getByRole('menu').waitFor({ state: 'detached' })
  expect(await page.getByText('已标记为不相关').count()).toBe(0)
  await markAsUnrelated()
  await page.getByText('已标记为不相关').waitFor()

  await page.reload()
  await openRelated(page)
  await cards.first().waitFor()
  expect(await unwanted.count()).toBe(0)
})

test('a link shows a memo that has not been pulled, and an edit of it replaces nothing that others write', async () => {
  const page = await journey.open(['<p>here</p>'])
  await page.getByText('here').waitFor()
  await page.route(/memo\/(latest_)?updated/, (route) => route.abort())
  await journey.service.addMemos(journey.email, [{ content: '<p>only in the service</p>' }])
  const memo = (await journey.service.memos(journey.email)).find(({ content }) => content.includes('only'))!
  await page.goto(`${journey.pages.address}/#/mine?memo_id=${memo.slug}`)
  await page.reload()
  const text = page.getByRole('dialog').getByText('only in the service')
  await text.dblclick()
  await page.locator('.is-editing [contenteditable]:focus').waitFor()
  const { access_token } = await journey.service.signIn(journey.email)
  await journey.service.call(
    'PUT',
    `/api/v2/memo/${memo.slug}`,
    { content: '<p>from the phone</p>' },
    access_token,
  )
  await page.keyboard.type('from here ')
  await page.keyboard.press('Control+Enter')
  await page.unroute(/memo\/(latest_)?updated/)
  await expect.poll(journey.stored, { timeout: 20_000 }).toHaveLength(3)
  expect((await journey.stored()).join()).toMatch(/^(?=.*from the phone)(?=.*from here )/)
})

test('what is edited or deleted while related memos are chosen is not shared as it was', async () => {
  await consentToAi(journey.service, journey.email)
  const page = await journey.open(oldMemos())
  await openRelated(page)
  await page.locator('.related-memos .memo-card').first().waitFor()
  await page.locator('.related-memos').getByRole('button', { name: '分享' }).click()
  for (const text of ['cup1', 'cup2', 'cup3'])
    await page
      .locator('.choices')
      .getByText(new RegExp(`${text}$`))
      .click()

  const { access_token } = await journey.service.signIn(journey.email)
  const memos = await journey.service.memos(journey.email)
  const change = (method: string, text: string, content?: string) => {
    const { slug } = memos.find((memo) => memo.content.includes(`${text}<`))!
    return journey.service.call(method, `/api/v2/memo/${slug}`, { content }, access_token)
  }
  await change('DELETE', 'cup1')
  await change('PUT', 'cup2', '<p>without the secret</p>')
  await syncNow(page)
  await page.locator('.related-memos').getByText('without the secret').waitFor()
  await page.getByRole('button', { name: '下一步' }).click()
  const shared = page.locator('.ShareZivoWrapper .content')
  await shared.first().waitFor()
  // Equally like the memo, they may stand in any order.
  const words = (await shared.allInnerTexts()).map((text) => text.split(' ').at(-1))
  expect(words.sort()).toEqual(['cup0', 'cup3', 'secret'])
})

test('a walk can begin at the memo that is shown', async () => {
  await consentToAi(journey.service, journey.email)
  const page = await journey.open(oldMemos())
  await openRelated(page)
  const slug = await page.locator('.shown-memo .memo-card').getAttribute('data-slug')
  await page.getByRole('button', { name: '从这条笔记开始漫步' }).click()
  const root = page.locator('.rw-node[aria-level="1"]')
  await expect.poll(() => root.getAttribute('data-slug')).toBe(slug)
  await page.locator('.shown-memo').waitFor({ state: 'detached' })
  await page.locator('.rw-node[aria-level="2"]').first().waitFor()
})

test('the walk goes by keyboard, tries a failed expansion again, undoes a deletion and runs nothing', async () => {
  await consentToAi(journey.service, journey.email)
  const hostile = '<img src="x" onerror="document.title = \'ran\'">'
  const page = await journey.open(
    Array.from({ length: 40 }, (_, index) => `<p>coffee beans roasted, cup${index}</p>${hostile}`),
  )
  await page.locator('.memo-card').first().waitFor()
  await page.getByRole('button', { name: '随机漫步', exact: true }).click()
  const level = (depth: number) => page.locator(`.rw-node[aria-level="${depth}"]`)
  const slugs = () =>
    page.locator('.rw-node').evaluateAll((nodes) => nodes.map((node) => node.getAttribute('data-slug')))
  await level(2).first().waitFor()

  await journey.service.fail({ path: 'recommended', times: 1, action: 'code', value: -1 })
  await page.keyboard.press('ArrowRight')
  await page.getByText('暂时无法获取相关笔记').waitFor()
  await page.keyboard.press('Enter')
  await level(3).first().waitFor()
  const before = await slugs()
  expect(new Set(before).size).toBe(before.length)

  await page.locator('.rw-node.focused').getByRole('button', { name: '删除' }).click()
  await page.getByRole('button', { name: '撤销' }).click()
  await level(3).first().waitFor({ state: 'detached' })
  await level(2)
    .and(page.locator(`[data-slug="${before[1]}"]`))
    .press('Enter')
  await expect.poll(slugs).toEqual(before)
  expect(await page.title()).not.toBe('ran')
})

test('the walk edits a memo that has not been pulled', async () => {
  await consentToAi(journey.service, journey.email)
  const page = await journey.open(['<p>coffee beans roasted here</p>'])
  await page.getByText('roasted here').waitFor()
  await page.route(/memo\/(latest_)?updated/, (route) => route.abort())
  // The service refuses an edit of the same second: somebody else may have written in it.
  const updated_at = Math.floor(Date.now() / 1000) - 60
  await journey.service.addMemos(journey.email, [{ content: '<p>coffee beans roasted afar</p>', updated_at }])
  await page.getByRole('button', { name: '随机漫步', exact: true }).click()
  await page.locator('.rw-node', { hasText: 'afar' }).press('Enter')
  await page.locator('.rw-node', { hasText: 'afar' }).getByRole('button', { name: '编辑' }).click()
  await page.locator('.annotate-sheet-editor [contenteditable=true]').fill('tea leaves')
  await page.keyboard.press('Control+Enter')
  await page.locator('.rw-node.focused', { hasText: 'tea leaves' }).waitFor()
  // Nothing is sent before the news of others have come.
  await page.unroute(/memo\/(latest_)?updated/)
  await expect
    .poll(async () => (await journey.stored()).sort())
    .toEqual(['<p>coffee beans roasted here</p>', '<p>tea leaves</p>'])
})
