import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { switchAi } from '../support/ai'
import { pages, service, setUpServiceAndPages } from '../support/journey'
import { button } from '../support/pages'
import { choose, harmIn, HOSTILE, memosOf, visit } from './world'

setUpServiceAndPages()
const MEMOS = memosOf('#garden/roses prune', '#garden weed', '#R&amp;D lab notes', '#books read on')

const sidebarRow = (page: Page) =>
  page.getByRole('navigation').getByRole('button', { name: 'AI 洞察', exact: true })
const report = (page: Page) => page.locator('.report-card .insight-report').last()
const running = (page: Page) => page.getByText(/正在阅读|洞察思考中/).waitFor()
const finished = (page: Page) => page.getByText('已完成洞察思考').waitFor()

async function openOverview(page: Page) {
  await sidebarRow(page).click()
  await button(page, /^全面回顾/).click()
}

async function runOverview(page: Page) {
  await openOverview(page)
  await button(page, /^开始洞察/).click()
}

test('nothing runs before the consent, and with AI off no entry shows', async () => {
  const { page, email, sent } = await visit(MEMOS, { hasConsented: false })
  await page.getByText('weed').hover()
  await page.locator('.memo', { hasText: 'weed' }).getByRole('button', { name: 'AI 洞察' }).click()
  await button(page, '暂不使用').click()
  await page.getByRole('dialog').waitFor({ state: 'detached' })
  expect(await sent('POST', /insight|user_setting/)).toEqual([])

  await page.getByText('weed').hover()
  await page.locator('.memo', { hasText: 'weed' }).getByRole('button', { name: 'AI 洞察' }).click()
  await button(page, '立即使用').click()
  await finished(page)
  expect(await report(page).innerText()).toMatch(/读了 1 条笔记[^]*weed[^]*模拟/)

  await page.keyboard.press('Escape')
  await switchAi(service, email, false)
  await page.evaluate(() => document.dispatchEvent(new Event('visibilitychange')))
  await expect.poll(() => page.getByText('AI 洞察').count()).toBe(0)
})

test.each(['Pacific/Kiritimati', 'America/Los_Angeles'])(
  'the service reads as many memos as the button says, in %s',
  async (timezoneId) => {
    // One every five hours, so that some lie on either side of each midnight.
    const tags = ['#garden/roses', '#garden', '#R&amp;D', '#Garden']
    const memos = Array.from({ length: 48 }, (_, index) => ({
      content: `<p>${tags[index % 4]} memo ${index}</p>`,
      created_at: new Date(Date.now() - (index * 5 + 1) * 3_600_000)
        .toISOString()
        .slice(0, 19)
        .replace('T', ' '),
    }))
    const { page } = await visit(memos, { timezoneId })
    await sidebarRow(page).click()

    async function run(days: string[], tagRange: string, ticks: string[]) {
      await button(page, '设置「全面回顾」').click()
      await choose(page, '日期范围', ...days)
      await choose(page, '标签范围', tagRange)
      if (ticks.length > 0) {
        await button(page, /^(指定|排除)标签$/).click()
        for (const name of ticks) await page.getByRole('checkbox', { name, exact: true }).click()
        await page.keyboard.press('Escape')
        await page.getByRole('checkbox').first().waitFor({ state: 'detached' })
      }
      const start = page.getByRole('button', { name: /^开始洞察/, disabled: false })
      const count = /\d+/.exec(await start.innerText())![0]
      await start.click()
      await finished(page)
      const text = await report(page).innerText()
      expect(text).toContain(`读了 ${count} 条笔记`)
      await button(page, '返回').click()
      return { count, text }
    }

    await run(['更多', '昨天'], '全部标签', [])
    expect((await run(['全部时间'], '包含指定标签', ['garden', 'R&D'])).count).toBe('36')
    expect((await run(['最近 7 天'], '排除指定标签', [])).text).not.toMatch(/#garden|R&D/)
  },
)

test('a perspective follows a tag that gets another name', async () => {
  const { page } = await visit(MEMOS)
  await sidebarRow(page).click()
  await button(page, '设置「全面回顾」').click()
  await choose(page, '标签范围', '包含指定标签')
  await button(page, /^指定标签$/).click()
  await page.getByRole('checkbox', { name: 'garden', exact: true }).click()
  await page.keyboard.press('Escape')
  await button(page, /^保存$/).click()
  await button(page, '设置「全面回顾」').waitFor()
  await page.keyboard.press('Escape')

  await page.getByRole('treeitem', { name: 'garden，' }).click({ button: 'right' })
  await page.getByRole('menuitem', { name: '编辑' }).click()
  await page.getByRole('textbox', { name: '标签名' }).fill('orchard')
  await page.keyboard.press('Enter')
  await page.getByRole('treeitem', { name: 'orchard，' }).waitFor()
  await sidebarRow(page).click()
  await button(page, /^全面回顾/).click()
  await finished(page)
  expect(await report(page).innerText()).toContain('读了 2 条笔记')
})

test('what ends behind the user’s back is told: a running insight, and AI that another device switches off', async () => {
  const { page, email } = await visit(MEMOS)
  await service.setAiPace(email, 1000)
  await runOverview(page)
  await running(page)
  await button(page, '返回').click()
  await page.getByText('洞察正在生成中').waitFor()
  await service.setAiPace(email, 0)
  await finished(page)
  await page.getByText('洞察正在生成中').waitFor({ state: 'detached' })
  await button(page, '返回').click()
  await button(page, '历史洞察').waitFor()

  await page.keyboard.press('Escape')
  await page.getByRole('dialog').waitFor({ state: 'detached' })
  await switchAi(service, email, false)
  await sidebarRow(page).click()
  await page.getByText('AI 功能已关闭').waitFor()
  await page.getByRole('dialog').waitFor({ state: 'detached' })
})

test('a reference shows its memo and opens it', async () => {
  const { page } = await visit(MEMOS)
  await runOverview(page)
  await finished(page)
  const reference = report(page).getByRole('listitem').filter({ hasText: 'lab notes' }).getByRole('link')
  await reference.hover()
  await page.getByRole('tooltip').getByText('lab notes').waitFor()
  await reference.click()
  await expect.poll(() => page.getByRole('dialog').count()).toBe(2)
  await page.getByRole('dialog').last().getByText('lab notes').first().waitFor()
})

test('a long report is followed to its end, down to the button that comes last', async () => {
  const { page, email } = await visit(MEMOS)
  await service.scriptAi(email, { subject: 'insight', text: 'A paragraph.\n\n'.repeat(40) })
  await runOverview(page)
  await button(page, '和 Agent 继续聊').waitFor()
  const leftBelow = () =>
    page.locator('.insight-run').evaluate((run) => run.scrollHeight - run.clientHeight - run.scrollTop)
  await expect.poll(leftBelow).toBeLessThan(2)
})

test('a cut stream goes on where it was, and reads the same in the history', async () => {
  const { page, sent } = await visit(MEMOS)
  await service.fail({ path: '/stream', times: 2, action: 'cut', value: 2500 })
  await runOverview(page)
  await finished(page)
  expect(await sent('GET', /stream/)).toHaveLength(3)
  const live = await report(page).innerText()
  await button(page, '返回').click()
  await button(page, '历史洞察').click()
  expect(await report(page).innerText()).toBe(live)
})

test('a stream that can’t be had leaves no spinner', async () => {
  const { page } = await visit(MEMOS)
  await service.fail({ path: '/stream', times: 99, action: 'cut', value: 3 })
  await runOverview(page)
  await page.getByText('连接已中断').waitFor()
})

test('an insight outlasts a reload, and is unseen until it has been read', async () => {
  const { page, email } = await visit(MEMOS)
  await service.setAiPace(email, 1000)
  await runOverview(page)
  await running(page)
  await page.reload()
  await service.setAiPace(email, 0)
  await page.locator('.sidebar-row .unread-dot').waitFor()
  await sidebarRow(page).click()
  await button(page, '历史洞察').click()
  await button(page, '更多操作').waitFor()
  expect(await report(page).innerText()).toContain('读了 4 条笔记')
  await page.locator('.sidebar-row .unread-dot').waitFor({ state: 'detached' })

  await button(page, '更多操作').hover()
  await page.getByRole('menuitem', { name: '删除' }).waitFor()
  await page.mouse.move(0, 0)
  await page.getByRole('menu').waitFor({ state: 'detached' })

  // The entry comes back when the service keeps it.
  await service.fail({ path: 'insight-', method: 'DELETE', times: 1, action: 'code', value: -1 })
  for (const attempt of ['refused', 'done']) {
    await button(page, '更多操作').click()
    await page.getByRole('menuitem', { name: '删除' }).click()
    const answer = page.waitForResponse((response) => response.request().method() === 'DELETE')
    await button(page, '确定').click()
    await answer
    await page.getByText(attempt === 'done' ? '删除成功' : '1 条洞察').waitFor()
    await page.getByText('删除此洞察记录吗').waitFor({ state: 'detached' })
  }
  await page.getByText('暂无洞察记录').waitFor()
})

test('a perspective outlasts a closed sheet and a refusal, and a double click makes one', async () => {
  const { page, sent } = await visit(MEMOS)
  await sidebarRow(page).click()
  await button(page, '添加自定义视角').click()
  await page.getByRole('textbox', { name: '标题' }).focus()
  await page.keyboard.type('roses 标题')
  await page.keyboard.press('Tab')
  await page.keyboard.type('roses 描述')
  await page.getByRole('textbox', { name: '提示词' }).fill('roses 提示词')
  await page.mouse.click(5, 5)
  await page.getByRole('textbox', { name: '标题' }).waitFor({ state: 'detached' })
  await sidebarRow(page).click()
  await button(page, '添加自定义视角').click()
  await service.fail({ path: 'templates', times: 1, action: 'code', value: -1 })
  await button(page, '保存视角').click()
  await expect.poll(() => sent('POST', /templates/)).toHaveLength(1)
  await page.getByRole('button', { name: '保存视角', disabled: false }).waitFor()
  expect(await page.getByRole('textbox', { name: '提示词' }).inputValue()).toBe('roses 提示词')

  await service.fail({ path: 'templates', times: 1, action: 'delay', value: 1000 })
  await button(page, '保存视角').dblclick()
  await button(page, /^roses 标题/).click()
  await finished(page)
  expect(await sent('POST', /templates/)).toHaveLength(2)
  expect(
    await page.evaluate(() => Object.keys(localStorage).filter((key) => key.startsWith('draft:'))),
  ).toEqual([])
  expect(await report(page).innerText()).toContain('prune')
})

test('an edit of a perspective neither hides nor replaces what another device saved meanwhile', async () => {
  const { page, email, sent } = await visit(MEMOS)
  const prompt = (where: Page) => where.getByRole('textbox', { name: '提示词' })
  async function openRoses(where: Page) {
    await sidebarRow(where).click()
    await where.getByRole('tab', { name: '自定义' }).click()
    await button(where, '设置「roses」').click()
  }
  async function close(where: Page) {
    await where.mouse.click(5, 5)
    await where.getByRole('dialog').waitFor({ state: 'detached' })
  }
  async function save(where: Page) {
    await button(where, /^保存$/).click()
    await button(where, '设置「roses」').waitFor()
    await close(where)
  }

  await sidebarRow(page).click()
  await button(page, '添加自定义视角').click()
  for (const name of ['标题', '描述', '提示词']) await page.getByRole('textbox', { name }).fill('roses')
  await button(page, '保存视角').click()
  await button(page, '设置「roses」').click()
  await prompt(page).fill('mine')

  const other = await pages.openAs(email)
  await openRoses(other)
  await prompt(other).fill('theirs')
  await save(other)

  // Found as it is saved.
  await button(page, /^保存$/).click()
  await button(page, '切换版本').waitFor()
  expect(await prompt(page).inputValue()).toBe('theirs')
  await button(page, '切换版本').click()
  expect(await prompt(page).inputValue()).toBe('mine')
  await save(page)
  expect(await sent('PUT', /templates/)).toHaveLength(2)

  // Found as it is opened again.
  await openRoses(other)
  expect(await prompt(other).inputValue()).toBe('mine')
  await prompt(other).fill('theirs again')
  await close(other)
  await openRoses(page)
  await prompt(page).fill('mine again')
  await save(page)
  await openRoses(other)
  expect(await prompt(other).inputValue()).toBe('mine again')
  await button(other, '切换版本').click()
  expect(await prompt(other).inputValue()).toBe('theirs again')

  // Nothing is left to be saved to.
  await openRoses(page)
  await button(page, '删除视角').click()
  await button(page, '删除').click()
  await button(page, '设置「roses」').waitFor({ state: 'detached' })
  await save(other)
  await openRoses(other)
  expect(await prompt(other).inputValue()).toBe('theirs again')
})

test('a hostile report is harmless live, on the share card and in the history', async () => {
  const { page, email } = await visit(MEMOS)
  await service.scriptAi(email, { subject: 'insight', text: HOSTILE })
  await runOverview(page)
  await button(page, '有用').click()
  await page.getByText('已反馈').waitFor()
  await button(page, '分享').click()
  await page.locator('img.share-card').waitFor()
  expect(await harmIn(page)).toEqual([])
  await page.keyboard.press('Escape')
  await button(page, '返回').click()
  await button(page, '历史洞察').click()
  expect(await report(page).innerText()).toMatch(/Begin[^]*End/)
  expect(await harmIn(page)).toEqual([])
})

test('a longer memo is offered an insight as soon as it is written', async () => {
  const { page } = await visit(MEMOS)
  await page.locator('.ProseMirror').first().click()
  await page.keyboard.insertText('A thought that takes more than fifty characters to be written down.')
  await page.keyboard.press('Control+Enter')
  await button(page, '洞察一下').click()
  await finished(page)
  expect(await report(page).innerText()).toContain('A thought that takes')
})

test('a fourth insight is refused, and leads to the three that run', async () => {
  const { page, email } = await visit(MEMOS)
  await service.setAiPace(email, 600_000)
  const { access_token } = await service.signIn(email)
  for (const template_id of [2, 3, 4])
    await service.call('POST', '/api/v2/memo/insight/tasks', { entry: 'home', template_id }, access_token)
  await runOverview(page)
  await button(page, '查看进度').click()
  await page.getByText('3 条洞察').waitFor()
  await page.getByText('正在阅读 4 条笔记').waitFor()
})

test('the pill over an AI search runs an insight over what was found', async () => {
  const { page, sent } = await visit(MEMOS)
  await page.goto(`${pages.address}/?again#/mine?source=search&tab=rarode&query=%23garden`)
  await page.locator('.insight-plane').click()
  await finished(page)
  expect(await report(page).innerText()).toContain('读了 2 条笔记')
  expect(await sent('POST', /insight\/tasks$/)).toMatchObject([
    { body: { source: 'search', search_keyword: '#garden' } },
  ])
})

test('the sidebar leads to past insights', async () => {
  const { page } = await visit(MEMOS)
  await runOverview(page)
  await finished(page)
  await page.reload()
  await button(page, '「AI 洞察」的选项').click()
  await page.getByRole('menuitem', { name: '历史洞察' }).click()
  await page.getByRole('dialog', { name: '历史洞察' }).locator('.report-card').waitFor()
})
