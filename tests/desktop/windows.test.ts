import { afterAll, beforeAll, expect, test } from 'vitest'
import type { ShownWindow } from '../../host/platform/linux/testMessages'
import { startDesktop, type TestDesktop } from '../support/desktop'
import { startPanel } from '../support/panel'

let desktop: TestDesktop

beforeAll(async () => {
  desktop = await startDesktop()
})
afterAll(() => desktop?.stop())

const isShown = ({ state }: ShownWindow) => state.isVisible && !state.isMinimised
const isGone = (window: ShownWindow) => !isShown(window)
const onDesktop = (program: string, ...args: string[]) => desktop.display.command(program, ...args)

test('the loader covers the start until the main window has painted', async () => {
  await desktop.window('loader', isShown)
  await desktop.window('main', isShown)
  await expect.poll(async () => (await desktop.ask('windows', null)).length).toBe(1)
  const page = await desktop.page()
  expect(await page.address()).toMatch(/^kovra:\/\/\.\/index\.html/)
  expect(await page.askHost('getDisableSystemProxy')).toBe(true)
})

test('with a tray closing hides, and icon, menu and shortcut bring the window back', async () => {
  const panel = await startPanel(desktop.display)
  const page = await desktop.page()
  await page.tellHost('trayFeatureChange', 'openApp')
  await page.tellHost('appUser', { id: 1, name: 'Ana', language: 'en' })
  await panel.icon

  const close = async () => {
    // The window manager learns of a window a moment after the client has shown it.
    await expect.poll(() => onDesktop('wmctrl', '-x', '-l')).toContain('kovra')
    await onDesktop('wmctrl', '-x', '-c', 'kovra')
    expect((await desktop.window('main', isGone)).state.isVisible).toBe(false)
  }
  await close()
  await panel.click()
  await desktop.window('main', isShown)

  await close()
  expect(await panel.menu()).toContain('Quit')
  await panel.choose('Open kovra')
  await desktop.window('main', ({ state }) => state.isFocused)

  await onDesktop('xdotool', 'key', 'ctrl+shift+o')
  await desktop.window('main', isGone)
  await onDesktop('xdotool', 'key', 'ctrl+shift+o')
  await desktop.window('main', isShown)
  panel.stop()
})
