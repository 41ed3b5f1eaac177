import { beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import { openClient, settle } from './testing/openClient'

beforeEach(() => void vi.spyOn(console, 'log').mockReturnValue())

const KEYS = ['CommandOrControl+Shift+O', 'CommandOrControl+,', 'CommandOrControl+R', 'CommandOrControl+K']

test.each([
  ['linux', [true, true, false, false]],
  ['mac', [true, false, false, false]],
  ['ohos', [false, true, false, false]],
] as const)('the first start on %s listens to the keys that make sense there', async (system, expected) => {
  const { desktop } = await openClient({ system })
  expect(KEYS.map((key) => desktop.press(key))).toEqual(expected)
})

test('the keys of the user replace all others, in the menus too, and survive a restart', async () => {
  const { desktop, folder } = await openClient()
  desktop.window('main').command('hotkey-change', [
    { action: 'open', key: 'Ctrl+K' },
    { action: 'reload', key: 'Ctrl+Alt+R' },
    { action: 'save', key: ['Ctrl+Enter'] },
  ])
  await settle()
  const later = await openClient({ folder })
  for (const { press, menu } of [desktop, later.desktop]) {
    expect(KEYS.map(press)).toEqual([false, false, false, true])
    expect(JSON.stringify(menu)).toContain('"CommandOrControl+Alt+R"')
  }
})

test('a stored key that writes a letter is left to the writers', async () => {
  const { desktop } = await openClient()
  desktop.window('main').command('hotkey-change', [{ action: 'open', key: 'Shift+K' }])
  await settle()
  expect(desktop.press('Shift+K')).toBe(false)
  expect(JSON.stringify(desktop.menu)).not.toContain('"Shift+K"')
})

test('two actions with one key: the later takes it; out of sight, the window keeps only the key that shows it', async () => {
  const { app, desktop, told } = await openClient()
  const main = desktop.window('main')
  main.command('handled-messages', ['load-account'])
  main.command('hotkey-change', [
    { action: 'settings', key: 'Ctrl+K' },
    { action: 'open', key: 'Ctrl+K' },
  ])
  await settle()
  desktop.press('CommandOrControl+K')
  expect(told()).toContainEqual({ type: 'load-account' })
  main.hide()
  await settle()
  expect(desktop.press('CommandOrControl+K')).toBe(false)
  expect(await app.shortcutsManager.registerShortcut('nonsense')).toBe(false)
})

test('where no program may listen for keys, those of the user still work in the windows of the client', async () => {
  const { app, desktop } = await openClient({ hearsNoShortcuts: true })
  desktop.window('main').command('hotkey-change', [{ action: 'open', key: 'Ctrl+K' }])
  expect(await app.shortcutsManager.refusedActions()).toEqual([{ action: 'open', reason: 'unheard' }])
  expect(KEYS.map((key) => desktop.press(key))).toEqual([false, false, false, true])
})

test('keys rest while the user presses a new one; one that is taken is reported, and one given up leaves the menus', async () => {
  const { app, desktop } = await openClient({ takenShortcuts: ['CommandOrControl+J'] })
  const main = desktop.window('main')
  main.command('hotkey-capture', true)
  await settle()
  expect(desktop.press('CommandOrControl+Shift+O')).toBe(false)
  main.command('hotkey-capture', false)
  await settle()
  expect(desktop.press('CommandOrControl+,')).toBe(true)

  main.command('hotkey-change', [
    { action: 'open', key: 'Ctrl+J' },
    { action: 'new', key: 'Ctrl+M' },
    { action: 'reload', key: '' },
  ])
  expect(await app.shortcutsManager.refusedActions()).toEqual([{ action: 'open', reason: 'taken' }])
  // In the windows of the client it works all the same.
  expect(desktop.press('CommandOrControl+J')).toBe(true)
  await settle()
  expect(JSON.stringify(desktop.menu)).not.toContain('"CommandOrControl+R"')
})

test('a desktop that asks its user does so once, after the sign-in, for all keys, and again only for another one', async () => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  onTestFinished(() => void vi.useRealTimers())
  const OPEN = { action: 'open', key: 'Ctrl+Shift+O' }
  const AGENT = { action: 'agent', key: 'Alt+Shift+A' }
  const first = await openClient({ answerToShortcuts: 'no' })
  const start = async ({ desktop }: Awaited<ReturnType<typeof openClient>>, hotkeys: unknown[]) => {
    const main = desktop.window('main')
    main.command('appUser', { id: 7 })
    main.command('hotkey-change', hotkeys)
    // On a slow machine the page tells late whether its user has the agent.
    await vi.advanceTimersByTimeAsync(60_000)
    expect(desktop.wantedShortcuts).toEqual([])
    main.command('agentFeatureChange', true)
    await settle()
  }
  await start(first, [OPEN, AGENT])
  expect(first.desktop.wantedShortcuts).toEqual(['CommandOrControl+Shift+O', 'Alt+Shift+A'])

  const later = await openClient({ folder: first.folder, answerToShortcuts: 'yes' })
  await start(later, [OPEN, AGENT])
  expect(later.desktop.wantedShortcuts).toEqual([])
  expect(later.desktop.press('CommandOrControl+Shift+O')).toBe(true)
  expect(await later.app.shortcutsManager.refusedActions()).toHaveLength(2)
  const main = later.desktop.window('main')
  main.command('hotkey-change', [{ ...OPEN, key: 'Ctrl+J' }, { action: 'settings', key: 'Ctrl+K' }, AGENT])
  await settle()
  // Whatever it gives up, it would have to ask for again.
  main.hide()
  await settle()
  expect(later.desktop.wantedShortcuts).toEqual(['CommandOrControl+J', 'CommandOrControl+K', 'Alt+Shift+A'])
  expect(await later.app.shortcutsManager.refusedActions()).toEqual([])
})
