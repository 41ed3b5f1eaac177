/** The agent on the home page: its button, its panel, and how news reach them. */
import type { Locator, Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { switchAi } from '../support/ai'
import { service, setUpServiceAndPages } from '../support/journey'
import { openHome } from './chatPage'

setUpServiceAndPages()

const panelOf = (page: Page) => page.getByTestId('agent-chat-panel')
const toggleOf = (page: Page) => page.getByTestId('agent-chat-panel-toggle')

async function openPanel(options?: Parameters<typeof openHome>[0]) {
  const home = await openHome(options)
  await toggleOf(home.page).click()
  await expect.poll(() => home.answer.allInnerTexts()).toEqual([expect.stringContaining('模拟')])
  await panelOf(home.page).getByRole('button', { name: '发送', exact: true }).waitFor()
  return { ...home, panel: panelOf(home.page) }
}

async function ask({ page, field }: Awaited<ReturnType<typeof openPanel>>, question: string) {
  await field.fill(question)
  await field.press('Enter')
  await page.locator('.is-live .is-user[data-response-id]', { hasText: question }).waitFor()
  await page.locator('.agent-composer .send:not(.is-processing)').waitFor()
}

test('the panel keeps its place, its dock and its draft, and costs no frame once it is closed', async () => {
  const { page, panel, field, button } = await openPanel()
  const drag = async (x: number, y: number, dx: number, dy: number) => {
    await page.mouse.move(x, y)
    await page.mouse.down()
    await page.mouse.move(x + dx, y + dy)
    await page.mouse.up()
  }
  const isAt = (box: object) => expect.poll(() => panel.boundingBox()).toMatchObject(box)
  await isAt({ x: 856, y: 72, width: 400, height: 624 })
  await drag(1050, 96, -300, -40)
  await drag(557, 300, -50, 0)
  await field.fill('unsent')
  await page.reload()
  await isAt({ x: 506, y: 32, width: 450 })
  await expect.poll(() => field.innerText()).toContain('unsent')

  await button('停靠到右侧').click()
  await isAt({ x: 868, width: 400 })
  await drag(862, 300, -60, 0)
  await isAt({ width: 460 })
  // Without room it floats, and comes back with the room.
  await page.setViewportSize({ width: 900, height: 720 })
  await isAt({ x: 442, width: 450 })
  await page.setViewportSize({ width: 1280, height: 720 })
  await isAt({ x: 808, width: 460 })

  await button('收起对话面板').click()
  await panel.waitFor({ state: 'detached' })
  const framesInAWhile = `new Promise((resolve) => {
    const ask = requestAnimationFrame
    let count = 0
    window.requestAnimationFrame = (step) => (count++, ask(step))
    setTimeout(() => resolve(count), 500)
  })`
  await expect.poll(() => page.evaluate(framesInAWhile)).toBe(0)
})

test('beside the docked panel, an edited card has its button to save within the narrowest column', async () => {
  const { page, panel, button } = await openPanel({ memos: ['tea'] })
  await page.setViewportSize({ width: 1010, height: 720 })
  await button('停靠到右侧').click()
  await expect.poll(async () => (await panel.boundingBox())?.y).toBe(12)
  const card = page.locator('article')
  await card.getByText('tea').dblclick()
  const rightOf = async (part: Locator) => {
    const { x, width } = (await part.boundingBox())!
    return x + width
  }
  expect(await rightOf(card.getByRole('button', { name: 'Ctrl + Enter' }))).toBeLessThan(await rightOf(card))
})

test('what is typed while the chat opens stands in its field; a double click sends once, and stops once', async () => {
  const { page, email, field, button, answer, show } = await openHome()
  const errors: Error[] = []
  page.on('pageerror', (error) => errors.push(error))
  await toggleOf(page).click()
  await page.keyboard.type('hello there', { delay: 20 })
  await expect.poll(() => answer.allInnerTexts()).toEqual([expect.stringContaining('模拟')])
  expect(await field.innerText()).toBe('hello there')

  await service.setAiPace(email, 60_000)
  await field.fill('coffee')
  await button('发送').dblclick({ delay: 30 })
  await page.locator('.is-live .is-user[data-response-id]', { hasText: 'coffee' }).waitFor()
  await button('停止').waitFor()
  await field.fill('half a ques')
  await button('停止').dblclick({ delay: 30 })
  await button('发送').waitFor()
  expect(await field.innerText()).toBe('half a ques')
  expect(await page.locator('.is-live .is-user').count()).toBe(1)

  await show()
  await field.click()
  await page.goBack()
  await toggleOf(page).or(panelOf(page)).waitFor()
  expect(errors).toEqual([])
})

test('without consent, and with AI off, neither button nor link posts anything to the agent', async () => {
  const { page, email, show } = await openHome({ prepare: async () => {} })
  await service.forgetRequests()
  const decline = async () => {
    await page.getByRole('dialog').waitFor()
    await page.keyboard.press('Escape')
    await page.getByRole('dialog').waitFor({ state: 'detached' })
  }
  await toggleOf(page).click()
  await decline()
  await toggleOf(page).waitFor()
  await show()
  await decline()
  await toggleOf(page).waitFor()

  await switchAi(service, email, false)
  await page.evaluate(`document.dispatchEvent(new Event('visibilitychange'))`)
  await toggleOf(page).waitFor({ state: 'detached' })
  await show()
  await page.locator('.snackbar-container').getByText('AI').first().waitFor()
  const posts = (await service.requests()).filter(
    ({ method, path }) => method === 'POST' && path.includes('/agent/'),
  )
  expect(posts).toEqual([])
})

test('the notice about the button waits for whoever writes, gives way to a sheet, and comes once', async () => {
  const { page, button } = await openHome()
  await page.addInitScript(() => {
    if (!localStorage.getItem('store:app')?.includes('ExplainedUsers":["'))
      localStorage.removeItem('device:agent_entry_explained')
    // Somebody else on this device has seen the announcement.
    localStorage.setItem('single_memo_insight_announce_seen', '1')
  })
  // So that somebody writes before the notice may come.
  await service.fail({ path: '/announcement/show', times: 1, action: 'delay', value: 4000 })
  await page.reload()
  const notice = page.getByRole('alertdialog', { name: '从首页和 Agent 开聊' })
  await page.locator('.ProseMirror').first().click()
  await page.keyboard.type('The first words of all', { delay: 50 })
  await page.locator('.ProseMirror', { hasText: 'The first words of all' }).waitFor()
  expect(await notice.count()).toBe(0)
  await page.keyboard.press('Control+Enter')
  await page.locator('.home-header').click()
  await notice.waitFor()
  await page.keyboard.press('?')
  await notice.waitFor({ state: 'detached' })
  await page.keyboard.press('Escape')
  await button('我知道了').click()
  await notice.waitFor({ state: 'detached' })
  expect(await page.evaluate(() => localStorage.getItem('device:agent_entry_explained'))).toMatch(
    /^\["\d+"\]$/,
  )
})

test('the ways from the management sheet lead back into the one chat', async () => {
  const { page, panel, field, button } = await openPanel()
  async function manage(...presses: string[]) {
    await panel.getByRole('button', { name: '更多' }).click()
    await page.getByRole('menuitem', { name: '管理' }).click()
    for (const name of presses) await button(name).first().click()
    await page.getByRole('dialog').waitFor({ state: 'detached' })
  }
  await field.fill('unsent')
  await manage('技能与玩法', '去试试')
  await panel.locator('.is-user', { hasText: '昨日回声' }).waitFor()
  await page.setViewportSize({ width: 400, height: 800 })
  await manage('开始对话')
  expect(await field.allInnerTexts()).toEqual(['unsent'])
})

// The last one: it moves the clock of the service.
test('a reminder reaches dot, banner and inbox, also after a restart', async () => {
  const chat = await openPanel()
  const { page, panel, button } = chat
  await ask(chat, '10 分钟后提醒我喝水')
  await button('收起对话面板').click()
  await service.advanceClock(600_000)

  const banner = page.locator('.agent-message-banner')
  await expect
    .poll(
      async () => {
        await page.evaluate(`document.dispatchEvent(new Event('visibilitychange'))`)
        return banner.allInnerTexts()
      },
      { interval: 1000 },
    )
    .toEqual([expect.stringContaining('到时间了：喝水')])
  await page.reload()
  await toggleOf(page).locator('.unread-dot').waitFor()
  await toggleOf(page).dispatchEvent('click')

  await button('Agent: 对话列表（有新的定时任务结果）').click()
  const row = page.getByRole('menuitem', { name: '喝水', exact: true })
  await row.locator('.unread-dot').waitFor()
  await row.click()
  await panel.getByText('到时间了').first().waitFor()
  await button('Agent: 对话列表').click()
  await page.getByRole('menuitemradio', { name: '定时任务' }).click()
  await row.waitFor()
  await row.locator('.unread-dot').waitFor({ state: 'detached' })
})
