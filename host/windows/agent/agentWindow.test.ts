/*
 * Drives the agent window and the docked panel's width on a simulated desktop: commands play the
 * part of the pages, and the tests read window state and the messages sent back. The agent tests
 * start from openWithAgent, which leaves a window that is made and rendered but hidden, with a
 * page that does not listen yet. Whatever is asked before 'agent-window:ready' therefore waits in
 * the controller's queue.
 */
import { expect, test } from 'vitest'
import type { WindowTransfer } from '@common/host/messages'
import type { MemoryWindow } from '../../platform/memory'
import type { TestClientOptions } from '../../testing/openClient'
import { openSignedIn, pass, useSimulatedTime } from '../../testing/signedInClient'

useSimulatedTime()

const SHORTCUT = 'Alt+Shift+A'

/**
 * The 5000 ms equal the controller's preload delay, without which there would be no agent window
 * to look up. Reporting 'rendered' lets a later show reveal the window at once.
 */
async function openWithAgent(options?: TestClientOptions) {
  const client = await openSignedIn(options)
  client.main.command('agentFeatureChange', true)
  await pass(5000)
  const agent = client.desktop.window('agent')
  agent.command('page-view', 'rendered')
  return { ...client, agent }
}

/**
 * Takes the messages out as it reads them, so a bare call throws the backlog away.
 */
const heardBy = (window: MemoryWindow) => window.sent.splice(0).map(({ message }) => message)

test('menu items and shortcut come and go with the switch', async () => {
  const { desktop, main } = await openWithAgent()
  const offers = () => [
    ...[desktop.menu, desktop.trayIcon!.menu()].map((menu) => JSON.stringify(menu).includes('打开 Agent')),
    desktop.press(SHORTCUT),
  ]
  expect(offers()).toEqual([true, true, true])
  main.command('agentFeatureChange', false)
  await pass()
  expect(offers()).toEqual([false, false, false])
})

test('the shortcut asks the main page first, shows the window where that cannot answer, and hides it', async () => {
  const { desktop, main, agent, told } = await openWithAgent()
  main.command('handled-messages', ['agent-window-hotkey'])
  desktop.press(SHORTCUT)
  expect([told(), agent.state.isVisible]).toEqual([[{ type: 'agent-window-hotkey' }], false])
  // With no handler in the main page the presses reach toggle: the first shows and focuses the
  // window, the second finds it in front and hides it.
  main.command('handled-messages', [])
  desktop.press(SHORTCUT)
  desktop.press(SHORTCUT)
  expect(told()).toEqual([true, false].map((open) => ({ type: 'agent-window-state', data: { open } })))

  main.command('appUser', '')
  desktop.press(SHORTCUT)
  expect(desktop.windows.map(({ role }) => role)).toEqual(['main'])
})

test('what was asked before the page listens reaches it in order, and a page that starts anew is shown again', async () => {
  const { main, agent } = await openWithAgent()
  main.command('agent-window:open', {
    memoUrls: ['', 'https://a.example'],
    prompt: 'Why?',
    sessionId: ' s1 ',
    insightId: '7',
  })
  agent.command('agent-window:ready')
  // The state leads because markReady sends it before it opens the queue; 'show' precedes the
  // contents because the window is revealed before they are delivered. Naming a session turns
  // followLastSession off.
  expect(heardBy(agent)).toEqual([
    { type: 'state', data: { pinned: false } },
    { type: 'show', data: { followLastSession: false } },
    { type: 'queue-memo-references', data: ['https://a.example'] },
    { type: 'queue-prompt', data: 'Why?' },
    { type: 'open-session', data: 's1' },
    { type: 'open-insight', data: '7' },
  ])
  agent.command('agent-window:set-on-top', { pinned: true })
  agent.crashPage()
  heardBy(agent)
  // Nothing is queued any more, but the window is still visible, so markReady adds the 'show'
  // itself.
  agent.command('agent-window:ready')
  expect(heardBy(agent)).toEqual([
    { type: 'state', data: { pinned: true } },
    { type: 'show', data: { followLastSession: true } },
  ])
})

test('a chat that moves opens the window over its panel, and that place is kept', async () => {
  const { main, agent, folder } = await openWithAgent()
  agent.command('agent-window:ready')
  const chat = { text: 'unsent', anchor: { x: 1000, y: 200, width: 360, height: 700 } }
  const moving = main.request('agent-window:transfer', chat)
  const { id, data } = heardBy(agent).at(-1) as WindowTransfer
  agent.command('window-transfer:result', { id, ok: true })
  // The panel ends at x 1000 + 360 = 1360 and y 200 + 700 = 900; a window of 400 by 640 with the
  // same lower right corner starts at 960, 260.
  const place = { x: 960, y: 260, width: 400, height: 640 }
  expect([await moving, data, agent.state.bounds]).toEqual([true, chat, place])
  agent.pressClose()
  expect([agent.state.isVisible, agent.isClosed]).toEqual([false, false])
  expect((await openWithAgent({ folder })).agent.state.bounds).toEqual(place)
})

test('a chat that moves waits until the page listens, and comes again only when the page asks for it', async () => {
  const { main, agent } = await openWithAgent()
  async function copiesInASecond() {
    await pass(1000)
    return heardBy(agent).filter((message) => (message as WindowTransfer).kind) as WindowTransfer[]
  }
  const moving = main.request('agent-window:transfer', {})
  expect(await copiesInASecond()).toEqual([])
  agent.command('agent-window:ready')
  const copies = await copiesInASecond()
  expect(copies).toHaveLength(1)
  const { id } = copies[0]!
  agent.command('window-transfer:result', { id, ok: false, retry: true })
  expect(await copiesInASecond()).toEqual(copies)
  agent.command('window-transfer:result', { id, ok: true })
  expect(await moving).toBe(true)
})

test('on macOS the tray icon opens it right below itself', async () => {
  const { desktop, main, agent } = await openWithAgent({ system: 'mac' })
  main.command('trayFeatureChange', 'openAgent')
  desktop.trayIcon!.activate()
  // Preloading had centred the window; its first show places it again, with its middle under the
  // icon's.
  expect([agent.state.isVisible, agent.state.bounds]).toMatchObject([true, { x: 1411, y: 22 }])
})

test.each([
  ['is given back', null, { x: 800, width: 1000 }],
  ['stays with a user who resized, less the column', 1100, { x: 620, width: 769 }],
])('the width for the docked panel %s', async (_, resizedTo, after) => {
  const { main } = await openSignedIn()
  main.setBounds({ x: 800, y: 50, width: 1000 })
  main.command('main-window:dock-constraints', { minWidth: 900, growBy: 300 })
  // 1000 + 300 = 1300 does not fit at x 800, so the window moves left by 180. Undocking at an
  // untouched 1300 reverses both. At 1100 the growth is dropped, and 1100 - 400 = 700 is raised to
  // 769 with x left alone.
  expect(main.state.bounds).toMatchObject({ x: 620, width: 1300 })
  if (resizedTo) main.happen({ kind: 'bounds', bounds: { width: resizedTo } })
  main.command('main-window:dock-constraints', { minWidth: 0, shrinkBy: 400 })
  expect(main.state.bounds).toMatchObject(after)
  expect(main.changes.filter(({ kind }) => kind === 'minimum-size')).toMatchObject([
    { size: { width: 900 } },
    { size: { width: 380 } },
  ])
})
