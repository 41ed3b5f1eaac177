/** The agent's panel and its own window in the real client. */
import { expect, test } from 'vitest'
import { setUpAgent } from '../support/agent'
import { switchAi } from '../support/ai'
import { signInDesktop } from '../support/desktop'
import { openClientAs, serviceWith } from '../support/nativeJourney'
import { startPanel } from '../support/panel'
import type { Page } from '../support/webDriver'

const ANA = 'ana@example.org'
const TOGGLE = '[data-testid=agent-chat-panel-toggle]'
const PANEL = '[data-testid=agent-chat-panel]'
const FIELD = '.agent-composer-input'

const count = (page: Page, selector: string) =>
  page.run((wanted) => document.querySelectorAll(wanted).length, selector)
const shows = (page: Page, selector: string, times = 1) =>
  expect.poll(() => count(page, selector)).toBe(times)
const holds = (page: Page, draft: string) =>
  expect.poll(async () => (await page.text(FIELD))?.trim()).toBe(draft)
async function press(page: Page, selector: string) {
  await shows(page, selector)
  await page.run((wanted) => document.querySelector<HTMLElement>(wanted)!.click(), selector)
}

async function openClient(prepare = setUpAgent) {
  const service = await serviceWith({ email: ANA })
  await prepare(service, ANA)
  const { desktop, page: main } = await openClientAs(service, ANA)
  const { id } = await desktop.window('main', ({ state }) => state.isFocused)
  const hasMenuItem = async () => (await desktop.ask('menu', { window: id })).join().includes('打开 Agent')
  await expect.poll(hasMenuItem).toBe(true)
  const agentWindow = (isVisible: boolean) =>
    desktop.window('agent', ({ state }) =>
      isVisible ? state.isVisible && state.isFocused : !state.isVisible,
    )
  return { service, desktop, main, hasMenuItem, agentWindow }
}

test('docking widens the window; the shortcut moves the unsent chat into a window of its own', async () => {
  const { service, desktop, main, agentWindow } = await openClient()
  const { display } = desktop
  const width = async () => (await desktop.window('main')).state.bounds.width
  const before = await width()
  await press(main, TOGGLE)
  await press(main, '[aria-label=停靠到右侧]')
  await expect.poll(width).toBeGreaterThan(before)
  await press(main, '[aria-label=恢复悬浮面板]')
  await expect.poll(width).toBe(before)

  await shows(main, '.is-assistant')
  await shows(main, `${FIELD}:focus`)
  await display.type('tea')
  await holds(main, 'tea')
  await display.press('alt+shift+a')
  await agentWindow(true)
  await shows(main, PANEL, 0)
  const agent = await desktop.page(/agent_window/)
  await holds(agent, 'tea')
  await shows(agent, '.is-assistant')
  await shows(agent, `${FIELD}:focus`)
  await display.type(' time')
  await holds(agent, 'tea time')

  // The hidden window stands by: it draws nothing, and what is written after it outlasts the end of the client.
  await display.press('alt+shift+a')
  await agentWindow(false)
  await agent.run(() => {
    const ask = requestAnimationFrame
    window.requestAnimationFrame = (step) => ((document.body.dataset.askedForFrame = ''), ask(step))
  })
  await press(main, TOGGLE)
  await holds(main, 'tea time')
  await desktop.window('main', ({ state }) => state.isFocused)
  await shows(main, `${FIELD}:focus`)
  await display.press('End')
  await display.type(' now')
  await holds(main, 'tea time now')
  await holds(agent, 'tea time now')
  expect(await count(agent, '[data-asked-for-frame]')).toBe(0)
  await desktop.restart()
  const restarted = await desktop.page()
  await holds(restarted, 'tea time now')

  const { id } = await desktop.window('main')
  await desktop.ask('menu.choose', { menu: { window: id }, label: '清理缓存' })
  await press(restarted, '.message-box-confirm')
  await expect.poll(() => restarted.run(() => !!document.querySelector('[type=password]'))).toBe(true)
  await signInDesktop(desktop, service, ANA)
  await press(restarted, TOGGLE)
  await holds(restarted, 'tea time now')
  expect(
    (await service.requests()).filter(({ method, path }) => method === 'POST' && /responses$/.test(path)),
  ).toEqual([])
}, 180_000)

test('a quote, the words typed after it and a picture move into the window', async () => {
  const { desktop, main, agentWindow } = await openClient()
  await press(main, TOGGLE)
  await shows(main, '.is-assistant')
  await shows(main, `${FIELD}:focus`)
  await main.run(() => {
    document.querySelector('.is-assistant')!.dispatchEvent(new MouseEvent('contextmenu', { bubbles: true }))
    const files = [new File([new Uint8Array(5_000_000)], 'tea.png', { type: 'image/png' })]
    const input = document.querySelector('.agent-composer input[type=file]')!
    Object.defineProperty(input, 'files', { value: files }).dispatchEvent(new Event('change'))
  })
  await press(main, '[data-agent-message-action=quote]')
  const holdsBoth = (page: Page) => shows(page, '.agent-composer :is(.quote, img[alt="tea.png"])', 2)
  await holdsBoth(main)
  await desktop.display.type('tea')
  await holds(main, 'tea')
  await press(main, '[aria-label=在新窗口打开]')
  await agentWindow(true)
  await shows(main, PANEL, 0)
  const agent = await desktop.page(/agent_window/)
  await holdsBoth(agent)
  await holds(agent, 'tea')
}, 180_000)

test('a window with a draft of its own refuses the hand-over, and both drafts stay', async () => {
  const { desktop, main, agentWindow } = await openClient()
  await press(main, TOGGLE)
  await shows(main, `${FIELD}:focus`)
  await desktop.display.type('tea')
  await holds(main, 'tea')
  await main.tellHost('agent-window:open', {})
  await agentWindow(true)
  const agent = await desktop.page(/agent_window/)
  await shows(agent, `${FIELD}:focus`)
  await desktop.display.type('pot')
  await holds(agent, 'teapot')

  const messages = await main.followMessages()
  await press(main, '[aria-label=在新窗口打开]')
  await expect.poll(messages).toContain('未能完成窗口交接')
  await holds(main, 'tea')
  await holds(agent, 'teapot')
}, 180_000)

test('a click on the notice of a reminder leads to what the agent said', async () => {
  const { desktop, main } = await openClient()
  const panel = await startPanel(desktop.display)
  const notice = panel.notice()
  await main.tellHost('send-notification', { title: 'Agent', body: 'tea time', link: 'kovra://agent' })
  expect(await notice).toBe('Agent: tea time')
  await panel.clickNotice()
  await shows(main, PANEL)
  panel.stop()
}, 180_000)

test('the window asks for consent, and goes with the AI switch', async () => {
  const { service, desktop, main, hasMenuItem, agentWindow } = await openClient(async () => {})
  const { display } = desktop
  await agentWindow(false)
  await display.press('alt+shift+a')
  await agentWindow(true)
  const agent = await desktop.page(/agent_window/)
  await shows(agent, '[role=dialog]')
  await agent.run(() =>
    [...document.querySelectorAll('button')].find(({ innerText }) => innerText === '暂不使用')!.click(),
  )
  await agentWindow(false)
  await shows(agent, '.agent-chat', 0)

  await display.press('alt+shift+a')
  await agentWindow(true)
  await shows(agent, '.agent-chat')
  await switchAi(service, ANA, false)
  await main.run(() => document.dispatchEvent(new Event('visibilitychange')))
  await agentWindow(false)
  await shows(agent, '.agent-chat', 0)
  await expect.poll(hasMenuItem).toBe(false)
  const posts = (await service.requests()).filter(
    ({ method, path }) => method === 'POST' && path.includes('/agent/'),
  )
  expect(posts).toEqual([])
}, 180_000)
