/** Looking after the agent: its setup, its name, its reminders and its link to WeChat. */
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { chatOf } from '../agent/chatPage'
import { setUpAgent } from '../support/agent'
import { consentToAi } from '../support/ai'
import { setUpJourneys } from '../support/journey'
import { button, goTo } from '../support/pages'

const journey = setUpJourneys()

/** Coming from another page, the home page opens the sheet that its address names. */
async function openAgentSheet(page: Page) {
  // A detour, awaited until its card shows, so that the next address is a real change of page and
  // not two changes merged into one.
  await goTo(page, '#/labs/agent-skill')
  await page.getByRole('article', { name: '书镜' }).waitFor()
  await goTo(page, '#/labs/mirel?theme=dark')
}

/**
 * The preparation runs on the service before the page opens. It decides whether the agent is
 * ready, just consented to, or neither.
 */
async function openHome(prepare = setUpAgent) {
  await prepare(journey.service, journey.email)
  const page = await journey.open(['<p>green tea</p>'])
  await page.locator('article').first().waitFor()
  return page
}

async function openManagement(prepare = setUpAgent) {
  const page = await openHome(prepare)
  await openAgentSheet(page)
  // This button stands for an agent that is set up, so the wait also covers a setup done by the
  // sheet itself.
  await button(page, '修改昵称').waitFor()
  return page
}

/**
 * Reads what the service has stored, with a token of its own, so that a check doesn't rest on what
 * the page shows.
 */
async function askAgent<Data>(path: string, query = {}) {
  const { access_token } = await journey.service.signIn(journey.email)
  return (await journey.service.call<Data>('GET', `/api/v1/agent/${path}`, query, access_token)).data
}

test('the sheet sets a new agent up, and a name that is refused stays in its field', async () => {
  // Consent is given but the agent isn't set up, so opening the sheet has to do it.
  const page = await openManagement(consentToAi)
  await page.getByText('无限量').waitFor()
  await button(page, '修改昵称').click()
  const field = page.getByRole('textbox', { name: 'Agent 昵称' })
  // Forty characters against a limit of 32.
  await field.fill('满'.repeat(40))
  await field.press('Enter')
  await page.getByText('名字最多 32 个字').waitFor()
  // The spaces around the name must be gone in what is saved.
  await field.fill(' 小满 ')
  await field.press('Enter')
  await page.getByText('小满', { exact: true }).waitFor()
  expect(await askAgent('settings')).toMatchObject({ agent_name: '小满' })
})

test('the address opens the sheet without consent, but the agent is set up only with it', async () => {
  // Prepares nothing, so there is no consent yet.
  const page = await openHome(async () => {})
  // Clears the record, so that the check below sees requests from the sheet alone.
  await journey.service.forgetRequests()
  await openAgentSheet(page)
  await button(page, '暂不使用').click()
  await button(page, '暂不使用').waitFor({ state: 'detached' })
  // After a refusal, trying again must bring the question back and not start the setup.
  await button(page, '重试初始化').click()
  await button(page, '立即使用').waitFor()
  // Reading about the agent is allowed without consent. A POST to it is not.
  const isSent = ({ method, path }: { method: string; path: string }) =>
    method === 'POST' && path.includes('/agent/')
  expect((await journey.service.requests()).filter(isSent)).toEqual([])
  await button(page, '立即使用').click()
  await button(page, '修改昵称').waitFor()
})

test('a reminder made by asking is listed, fires once, and is unread until it is opened', async () => {
  const page = await openHome()
  const chat = chatOf(page)
  await chat.show()
  await page.getByText('模拟').first().waitFor()
  await chat.ask('10 分钟后提醒我喝水')
  await chat.answer.getByText('提醒你：喝水').waitFor()
  await goTo(page, '#/labs/agent-weixin')
  await page.getByText('提醒', { exact: true }).click()
  await page.getByRole('group', { name: '喝水' }).getByText('单次').waitFor()

  type Inbox = { sessions: { conversation_id: string; last_response_id: string }[] }
  const inbox = async () => (await askAgent<Inbox>('sessions', { channel: 'cron' })).sessions
  // Nine minutes pass and nothing is due. Two more pass the tenth minute, and another one gives
  // the reminder a chance to fire wrongly again.
  await journey.service.advanceClock(9 * 60_000)
  expect(await inbox()).toEqual([])
  await journey.service.advanceClock(2 * 60_000)
  await journey.service.advanceClock(60_000)
  // Matching an array also compares its length, so a second firing in a session of its own would
  // fail here.
  await expect.poll(inbox).toMatchObject([{ title: '喝水', unread: true }])
  await goTo(page, `#/labs/agent-chat?conversation_id=${(await inbox())[0]!.conversation_id}`)
  await page.getByText('到时间了：喝水').first().waitFor()
  // Opening the conversation is what marks it as read.
  await expect.poll(inbox).toMatchObject([{ unread: false }])
})

test('reminders are switched, moved and deleted, and a failed change leaves the editor open', async () => {
  const page = await openManagement()
  const { access_token } = await journey.service.signIn(journey.email)
  // Asks over the service directly, because the chat would not let this test start with a time of
  // 9:15 any sooner.
  await journey.service.call(
    'POST',
    '/api/v1/agent/responses',
    { input: '每周五 9:15 提醒我浇花' },
    access_token,
  )
  await button(page, '定时任务').click()

  const replay = page.getByRole('group', { name: '昨日回声' })
  await replay.getByRole('switch').click()
  await replay.getByText('每天 22:00').waitFor()

  const plants = page.getByRole('group', { name: '浇花' })
  await plants.getByRole('button', { name: '修改' }).click()
  // Saved unchanged, 09:15 is refused, as it is neither a full nor a half hour.
  await button(page, '保存').click()
  await page.getByText('时间只能选整点或半点。').waitFor()
  // Adds Monday to the Friday that is already chosen.
  await button(page, '周一').click()
  await button(page, '选择时间: 09:15').click()
  await page.getByRole('menuitemradio', { name: '18:30' }).click()
  await journey.service.fail({
    path: '/agent/cron-tasks/',
    method: 'PUT',
    times: 1,
    action: 'status',
    value: 500,
  })
  // The wait starts along with the click, so that the failed answer can't slip by.
  await Promise.all([
    page.waitForResponse((response) => response.status() === 500),
    button(page, '保存').click(),
  ])
  // Pressing the same button again works only if the editor is still open, and the text that
  // follows shows that it kept its values.
  await button(page, '保存').click()
  await plants.getByText('每周一、周五 18:30').waitFor()
  const saved = (await journey.service.requests()).findLast(({ method }) => method === 'PUT')
  // The last PUT is the one that went through. Its schedule reads minute 30, hour 18, on days 1
  // and 5, which are Monday and Friday.
  expect(saved?.body).toMatchObject({ schedule_expr: '30 18 * * 1,5', timezone: 'Asia/Shanghai' })

  await plants.getByRole('button', { name: '删除' }).click()
  await page.getByText('删除这条提醒？').waitFor()
  // The rows may have buttons of this name too, and the one in the question comes last.
  await button(page, '删除').last().click()
  await page.getByText('还没有自定义提醒。').waitFor()
})

test('WeChat is bound through an expired code, a wrong number and the right one', async () => {
  const play = (state?: string) =>
    journey.service.playOutside({ party: 'wechat', state, email: journey.email })
  await play()
  const page = await openManagement()
  await button(page, '未绑定').click()
  await page.getByAltText('微信授权二维码').waitFor()
  // Sent once the code is shown, so that it is this code that expires.
  await play('agent_expired')
  await button(page, '重新扫码').click()
  await page.getByText('后自动刷新').waitFor()

  await play('agent_needs_code')
  const number = page.getByPlaceholder('输入数字')
  // Typed key by key so that the field can drop the letter: "9a9" leaves "99", which is then the
  // wrong number.
  await number.pressSequentially('9a9')
  expect(await number.inputValue()).toBe('99')
  await number.press('Enter')
  await page.getByText('数字不匹配，请重新输入').waitFor()
  await number.fill('1234')
  await number.press('Enter')
  await page.getByText('已扫码，等待确认').waitFor()
  await play('agent_confirmed')
  await button(page, '解绑').click()
  await page.getByText('绑定正在进行中').waitFor()
})

test('the intro turns its pages and leads to the setup; a narrow sheet holds the chat', async () => {
  const page = await openHome(consentToAi)
  await page.setViewportSize({ width: 400, height: 800 })
  await goTo(page, '#/labs/agent-intro')
  await button(page, '立即体验').waitFor()
  const shown = () => page.getByRole('tab', { selected: true }).getAttribute('aria-label')
  // Moves sideways from the same point each time and tells which page is chosen afterwards.
  async function drag(distance: number) {
    await page.mouse.move(200, 300)
    await page.mouse.down()
    await page.mouse.move(200 + distance, 300)
    await page.mouse.up()
    return shown()
  }
  // The drags run in order, each from where the last one ended. To the right of the first page
  // there is nothing to turn to, 47 pixels to the left are too few, and 48 turn the page.
  expect([await drag(60), await drag(-47), await drag(-48)]).toEqual(['第 1 页', '第 1 页', '第 2 页'])
  await button(page, '立即体验').click()
  await button(page, '开始对话').waitFor()

  await openAgentSheet(page)
  // Looked for inside the dialog, as is the chat after it: in a narrow window the sheet itself has
  // to show the conversation.
  await page.getByRole('dialog').getByRole('button', { name: '开始对话' }).click()
  await page.getByRole('dialog').getByText('模拟').first().waitFor()
})

test('the help page needs no account, counts its prompts and copies them', async () => {
  const page = await journey.pages.open('/#/agent-help')
  // Without this permission the test couldn't read the clipboard back.
  await page.context().grantPermissions(['clipboard-read', 'clipboard-write'])
  await page.getByText('72 条可复制玩法').waitFor()
  await page.getByRole('button', { name: '8 步记忆漫步' }).click()
  await page.getByText('已复制').waitFor()
  // The length shows that the whole prompt was copied and not just its title.
  expect(await page.evaluate(() => navigator.clipboard.readText())).toHaveLength(742)
})
