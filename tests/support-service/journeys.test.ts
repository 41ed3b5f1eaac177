/** Notices, feedback and help, as a user meets them. */
import type { Page, Route } from 'playwright-core'
import { expect, test } from 'vitest'
import { setUpJourneys } from '../support/journey'
import { button } from '../support/pages'

const journey = setUpJourneys()

const sees = (page: Page, text: string) => page.getByText(text).first().waitFor()
const picture = (text: string) => ({ name: 'a.png', mimeType: 'image/png', buffer: Buffer.from(text) })

async function openAt(address: string) {
  const page = await journey.open()
  await page.locator('.user-menu-trigger').waitFor()
  await page.goto(`${journey.pages.address}/#${address}`)
  return page
}

test('text and attachments survive a failed send, a reload and a failed reply, and a double press makes one ticket', async () => {
  const { service } = journey
  const page = await openAt('/feedback?view=feedback')
  await button(page, '故障').click()
  await page.getByLabel('问题描述').fill('窗口 a<b 打不开')
  await page.getByText('附上日志').click()
  await service.forgetRequests()
  await service.fail({ path: 'feedback/create', times: 1, action: 'status', value: 500 })
  await service.fail({ path: 'support-files', method: 'PUT', times: 2, action: 'delay', value: 500 })
  await page.locator('input[type=file]').setInputFiles([picture('one'), picture('another')])
  await button(page, '提交').click()
  await sees(page, '发送失败')
  await page.reload()
  await button(page, '提交').dblclick()
  await sees(page, '提交成功')
  const sent = await service.requests()
  expect(sent.filter(({ path }) => path.endsWith('/create'))).toHaveLength(2)
  expect(sent.filter(({ method }) => method === 'PUT')).toHaveLength(2)

  await button(page, '我的反馈').click()
  await page.getByRole('button', { name: /打不开/ }).click()
  await sees(page, '这是自动回复')
  const addresses = await page
    .locator('.chat img')
    .evaluateAll((all) => all.map((img) => img.getAttribute('src')!))
  const stored = await Promise.all(addresses.map(async (address) => (await service.fetch(address)).text()))
  expect(stored).toEqual(['one', 'another'])

  await button(page, '回复').click()
  await page.locator('input[type=file]').setInputFiles(picture('third'))
  await button(page, '移除 a.png').waitFor()
  await button(page, '取消').click()
  await button(page, '回复').click()
  await page.getByLabel('回复').fill('还是不行')
  await page.evaluate(
    `nativeBridgeWebDispatch({ action: 'my_feedback_inject_log', content: { filename: 'trace', text: 'first line' } })`,
  )
  await button(page, '移除 trace.log').waitFor()
  await service.fail({ path: 'feedback/chat', times: 1, action: 'status', value: 500 })
  await Promise.all([page.waitForResponse(/feedback\/chat/), button(page, '发送').click()])
  await page.reload()
  await page.getByText('trace.log').click()
  await sees(page, 'first line')
  await page.keyboard.press('Escape')
  await button(page, '发送').click()
  await page.locator('.chat', { hasText: '还是不行' }).locator('img').waitFor({ state: 'attached' })
  await button(page, '标记为已解决').click()
  await sees(page, '问题已解决')

  // A reply that was begun before another device solved the ticket can be read, but not sent.
  const orderNo = /feedback_order_no=([^&]+)/.exec(page.url())![1]
  await page.evaluate((key) => localStorage.setItem(key, '写到一半'), `draft:feedback-reply:${orderNo}`)
  await page.reload()
  expect(await page.getByRole('textbox', { name: '未发送的回复' }).inputValue()).toBe('写到一半')
  expect(await button(page, '发送').count()).toBe(0)
})

test('a file whose upload a reload cut off is asked for again', async () => {
  const page = await openAt('/feedback?view=feedback')
  await sees(page, '问题描述')
  await page.route(/support-files/, () => {})
  await page.locator('input[type=file]').setInputFiles(picture('one'))
  await button(page, '取消').waitFor()
  await page.reload()
  await sees(page, '上传中断了')
  await page.unroute(/support-files/)
  await page.locator('input[type=file]').setInputFiles(picture('one'))
  await button(page, '移除 a.png').waitFor()
  expect(await page.getByText('a.png').count()).toBe(1)
})

test('an Escape takes a written feedback away for now only, with the picture on its way', async () => {
  const page = await journey.open()
  async function openForm() {
    await page.locator('.user-menu-trigger').click()
    await page.getByRole('menuitem', { name: '帮助与反馈' }).click()
    await button(page, '提交反馈').click()
  }
  await openForm()
  await journey.service.fail({ path: 'support-files', method: 'PUT', times: 1, action: 'delay', value: 1500 })
  await page.getByLabel('问题描述').fill('写到一半')
  await page.getByRole('dialog').locator('input[type=file]').setInputFiles(picture('one'))
  await button(page, '取消').waitFor()
  await page.keyboard.press('Escape')
  await page.getByLabel('问题描述').waitFor({ state: 'detached' })
  await openForm()
  expect(await page.getByLabel('问题描述').inputValue()).toBe('写到一半')
  await button(page, '移除 a.png').waitFor()
})

test.each(['/feedback', '/mine?source=feedback'])(
  'back, forward and reload find their places at %s',
  async (address) => {
    const page = await openAt(address)
    await button(page, '搜索问题').click()
    await page.getByRole('textbox', { name: '搜索帮助' }).fill('离线')
    const result = page.getByRole('button', { name: /离线\s*时会怎样/ })
    await result.click()
    await sees(page, '这篇文档解决了')
    await page.reload()
    await sees(page, '这篇文档解决了')
    await button(page, '返回').click()
    await result.waitFor()
    await page.goBack()
    await sees(page, '需要什么帮助')
    await page.goBack()
    await page.getByText('需要什么帮助').waitFor({ state: 'detached' })
    await page.goForward()
    await button(page, '提交反馈').click()
    await page.getByLabel('问题描述').fill('写到一半')
    await page.reload()
    expect(await page.getByLabel('问题描述').inputValue()).toBe('写到一半')
  },
)

test('a notice shows a badge, stays in its row, and is read once the user closes the sheet', async () => {
  const content =
    '<div class="sheet-backdrop" style="position:fixed;inset:0;z-index:99999">cover</div>' +
    '<img src=x onerror="document.title=1"><p>news</p>'
  const { service, email } = journey
  await service.control('POST', 'notices', { email, content })
  await service.control('POST', 'notices', {
    email,
    content: '<a href="/mine?source=myFeedback">tickets</a>',
  })
  const page = await journey.open()
  await page.locator('.user-menu-trigger').click()
  await page.getByRole('menuitem', { name: /消息通知\s*2/ }).click()
  await page.getByRole('link', { name: 'tickets' }).click()
  await sees(page, '还没有反馈')
  await page.keyboard.press('Escape')
  await page.getByText('还没有反馈').waitFor({ state: 'detached' })
  expect(await page.locator('.notification.readed, .notification img').count()).toBe(0)
  await Promise.all([page.waitForResponse(/mark_all_as_read/), button(page, '关闭').click()])
})

test('a late answer to a search replaces no newer one', async () => {
  const page = await openAt('/feedback?view=search')
  const field = page.getByRole('textbox', { name: '搜索帮助' })
  const held = new Promise<Route>((resolve) => void page.route(/doc\/search/, resolve, { times: 1 }))
  await field.fill('offline')
  const late = await held
  await field.fill('MCP')
  await sees(page, 'Connect other programs')
  await Promise.all([
    page.waitForEvent('requestfinished', (request) => request === late.request()),
    late.continue(),
  ])
  await page.evaluate(() => new Promise(requestAnimationFrame))
  expect(await page.locator('.result').allTextContents()).not.toContainEqual(
    expect.stringContaining('Working offline'),
  )
})
