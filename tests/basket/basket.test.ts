/** The basket, and the pins that feed it. */
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { cardOf, chooseOnCard } from '../memo/cardMenu'
import { setUpJourneys } from '../support/journey'
import { signOut } from '../support/pages'

const journey = setUpJourneys()

const capsules = (page: Page) => page.locator('.capsule .text').allInnerTexts()
const openBasket = (page: Page) => page.locator('[data-memo-float-ball]').click()
const pins = async () =>
  (await journey.service.memos(journey.email))
    .filter(({ pin }) => pin)
    .sort((a, b) => b.pin - a.pin)
    .map(({ content }) => content)

test('a pin pushes the former into the basket; changes that could not be sent outlast a restart and meet those of another client', async () => {
  const page = await journey.open([
    { content: '<p>alpha #tag</p>', pin: 1 },
    '<p>beta</p>',
    '<p>gamma</p>',
    '<p>delta</p>',
  ])
  await page.route('**/memo/float/**', (route) => route.abort())
  await chooseOnCard(page, 'beta', '置顶')
  await page.getByText('原置顶已移到浮窗').waitFor()
  await chooseOnCard(page, 'gamma', '加入浮窗')
  await page.getByText('添加成功').waitFor()
  await openBasket(page)
  await page.locator('.capsule-open').first().press('Alt+ArrowDown')
  await expect.poll(() => capsules(page)).toEqual(['gamma', 'alpha #tag'])

  const other = await journey.open()
  await Promise.all([other.waitForResponse('**/memo/float/update'), chooseOnCard(other, 'delta', '加入浮窗')])
  await page.unrouteAll()
  await page.reload()
  await openBasket(page)
  await expect.poll(() => capsules(page)).toEqual(['gamma', 'alpha #tag', 'delta'])
  await openBasket(other)
  await expect.poll(() => capsules(other)).toEqual(['gamma', 'alpha #tag', 'delta'])

  await other.getByRole('button', { name: '清空' }).click()
  await other.getByRole('button', { name: '撤销' }).click()
  await openBasket(other)
  await expect.poll(() => capsules(other)).toEqual(['gamma', 'alpha #tag', 'delta'])
})

test('a memo joins the basket without a connection, and the next account gets nothing of it', async () => {
  const page = await journey.open(['<p>alpha</p>'])
  await cardOf(page, 'alpha').waitFor()
  await Promise.all([page.waitForResponse('**/assets/joinFloatMemo*'), page.reload()])
  await page.route('**/memo/float/**', (route) => route.abort())
  await page.route('**/assets/joinFloatMemo*', (route) => route.abort())
  await chooseOnCard(page, 'alpha', '加入浮窗')
  await page.getByText('添加成功').waitFor()

  await Promise.all([page.waitForEvent('load'), signOut(page)])
  await page.unrouteAll()
  const email = 'ben@example.org'
  await journey.service.addAccount({ email })
  await journey.service.addMemos(email, [{ content: '<p>beta</p>' }])
  await journey.pages.openAs(email, page)
  const [sent] = await Promise.all([
    page.waitForRequest('**/memo/float/update'),
    chooseOnCard(page, 'beta', '加入浮窗'),
  ])
  const memo_slugs = (await journey.service.memos(email)).map(({ slug }) => slug)
  expect(sent.postDataJSON()).toMatchObject({ memo_slugs })
})

test('who drags a memo moves that one, though another client takes out the one above it meanwhile', async () => {
  const texts = ['alpha', 'beta', 'gamma', 'delta']
  const { service, email } = journey
  const slugs = await service.addMemos(
    email,
    texts.map((text) => ({ content: `<p>${text}</p>` })),
  )
  const { access_token } = await service.signIn(email)
  const put = (memo_slugs: string[]) =>
    service.call('PUT', '/api/v1/memo/float/update', { memo_slugs }, access_token)
  await put(slugs)
  const page = await journey.open()
  await openBasket(page)
  await expect.poll(() => capsules(page)).toEqual(texts)

  const capsule = (text: string) => page.locator('.capsule .text', { hasText: text }).first()
  await capsule('beta').hover()
  await page.mouse.down()
  const { x, y } = (await capsule('gamma').boundingBox())!
  await page.mouse.move(x + 20, y + 20, { steps: 10 })

  await put(slugs.slice(1))
  await page.locator('.sync-button').dispatchEvent('click')
  // The others move up beneath the pointer. The dragged one also hangs on that.
  const dropped = ['gamma', 'delta', 'beta']
  await expect.poll(() => capsules(page)).toEqual([...dropped, 'beta'])
  await Promise.all([page.waitForResponse('**/memo/float/update'), page.mouse.up()])
  await page.reload()
  await openBasket(page)
  await expect.poll(() => capsules(page)).toEqual(dropped)
})

test('several pins fold, and are put in order in their panel', async () => {
  const page = await journey.open([
    '<p>plain</p>',
    ...['one', 'two', 'three', 'four'].map((text, at) => ({
      content: `<p>${text}</p><ul><li><p>item</p></li></ul>`,
      pin: 9 - at,
    })),
  ])
  await expect.poll(() => page.locator('.folded-pin').count()).toBe(3)
  await page.locator('.folded-pin').getByText('two').click()
  await page.getByRole('dialog').getByRole('button', { name: '排序' }).click()
  await page.locator('.pinned-row').last().press('Alt+ArrowUp')
  await page.getByRole('button', { name: '确认' }).click()
  await expect
    .poll(async () => (await pins()).map((content) => /<p>(\w+)/.exec(content)![1]))
    .toEqual(['one', 'two', 'four', 'three'])
})
