/** Keys that KDE and GNOME hear for the client on Wayland, and those that nobody does. */
import { join } from 'node:path'
import { afterAll, beforeAll, expect, onTestFinished, test } from 'vitest'
import { projectFolder } from '../support/build'
import { signInDesktop, startDesktop, type TestDesktop } from '../support/desktop'
import { startDisplay, type TestDisplay } from '../support/display'
import { run, type Running, until } from '../support/processes'
import { startTestService, type TestService } from '../support/service'

const ANA = 'ana@example.org'
const NEW_UNHEARD = { action: 'new', reason: 'unheard' }

let service: TestService
let display: TestDisplay
let portal: Running
let desktop: TestDesktop | undefined

async function startPortal({ environment }: TestDisplay, ...behaviour: string[]): Promise<Running> {
  const program = join(projectFolder, 'tests/support/portalProgram.js')
  const options = { env: environment, stdio: ['pipe' as const, 'pipe' as const, 'pipe' as const] }
  const portal = run('gjs', ['-m', program, ...behaviour], options)
  await portal.waitFor(/ready/)
  return portal
}

beforeAll(async () => {
  service = await startTestService()
  await service.addAccount({ email: ANA })
  display = await startDisplay()
  portal = await startPortal(display, 'KDE')
  // The client's windows are X11 ones there too.
  const environment = { WAYLAND_DISPLAY: 'wayland-0', XDG_CURRENT_DESKTOP: 'KDE' }
  desktop = await startDesktop({ service, display, environment })
  await signInDesktop(desktop, service, ANA)
})

afterAll(async () => {
  await portal?.stop()
  await (desktop ?? display)?.stop()
  await service?.close()
})

test('a key of an earlier start works again and again, and one that another program holds is named', async () => {
  const page = await desktop!.page()
  // The keys are asked for some time after the sign-in.
  await expect.poll(() => page.askHost('get-refused-hotkeys')).toEqual([{ action: 'new', reason: 'taken' }])
  const isShown = async () => {
    const { isVisible, isMinimised } = (await desktop!.window('main')).state
    return isVisible && !isMinimised
  }
  await until('the main window', isShown)
  for (const shown of [false, true, false, true]) {
    await until(`the key to ${shown ? 'show' : 'hide'} the window`, async () => {
      portal.child.stdin!.write('CTRL+SHIFT+o\n')
      return until('the key to act', async () => (await isShown()) === shown, 5000).catch(() => false)
    })
  }
})

test('a key that another program holds, or that no desktop hears, works in every window of the client and in its questions', async () => {
  const { display } = desktop!
  for (const isHeard of [true, false]) {
    if (!isHeard) {
      portal.child.stdin!.write('deaf\n')
      await desktop!.restart()
      expect(await (await desktop!.page()).askHost('get-refused-hotkeys')).toContainEqual(NEW_UNHEARD)
    }
    await desktop!.window('main', ({ state }) => state.isFocused)
    // A page that is just being left takes keys with it.
    await until('the home page', async () => {
      const page = await desktop!.page()
      return page.run(() => !!document.querySelector('.editor-text')).catch(() => false)
    })
    await display.press('ctrl+shift+n')
    await desktop!.window('quick-note', ({ state }) => state.isFocused)
    await display.press('ctrl+shift+n')
    await desktop!.window('quick-note', ({ state }) => !state.isVisible)
  }

  const { id } = await desktop!.window('main', ({ state }) => state.isFocused)
  await desktop!.ask('menu.choose', { menu: { window: id }, label: '关于' })
  await desktop!.window('main', ({ state }) => !state.isFocused)
  await display.press('ctrl+shift+n')
  await desktop!.window('quick-note', ({ state }) => state.isFocused)
})

const ASKED_FOR_ALL = /asked for CTRL\+SHIFT\+n and CTRL\+SHIFT\+o and ALT\+SHIFT\+a/

async function signInOnGnome(...user: string[]) {
  const display = await startDisplay()
  const portal = await startPortal(display, 'GNOME', ...user)
  const environment = { WAYLAND_DISPLAY: 'wayland-0', XDG_CURRENT_DESKTOP: 'GNOME' }
  const desktop = await startDesktop({ service, display, environment })
  onTestFinished(() => portal.stop().then(() => desktop.stop()))
  await desktop.window('main', ({ state }) => state.isFocused)
  return { display, portal, desktop, page: await signInDesktop(desktop, service, ANA) }
}

test('GNOME asks nobody who writes, and gets back a letter that was typed into its question', async () => {
  const { display, portal, page } = await signInOnGnome('comma')
  await until('the editor', () => page.run(() => !!document.querySelector('.editor-text:focus')))
  const note = 'a first note that takes its newcomer some seconds, and a pause'
  await display.type(note)
  await display.command('sleep', '11')
  expect((await page.text('.editor-text'))?.trim()).toBe(note)
  expect(portal.output()).not.toContain('asked')
  await display.press('ctrl+Return')
  await portal.waitFor(ASKED_FOR_ALL)
  await portal.waitFor(/closed/)
  expect(await page.askHost('get-refused-hotkeys')).toHaveLength(3)
})

test('GNOME is asked once, after the sign-in, and a key acts when it is let go', async () => {
  const { display, portal, desktop, page } = await signInOnGnome()
  await portal.waitFor(ASKED_FOR_ALL)
  expect(await page.askHost('get-refused-hotkeys')).toEqual([])

  await desktop.window('quick-note')
  const note = await desktop.page(/#\/tray/)
  await note.run(() =>
    document.addEventListener('visibilitychange', () => void (document.title = String(Date.now()))),
  )
  const { command } = display
  await command('xdotool', 'keydown', 'ctrl', 'keydown', 'shift')
  portal.child.stdin!.write('down CTRL+SHIFT+n\n')
  await command('sleep', '1')
  const letGoAt = Date.now()
  portal.child.stdin!.write('up CTRL+SHIFT+n\n')
  await command('xdotool', 'keyup', 'shift', 'keyup', 'ctrl')
  await desktop.window('quick-note', ({ state }) => state.isFocused)
  await expect.poll(() => note.run(() => Number(document.title))).toBeGreaterThanOrEqual(letGoAt)

  // GNOME doesn't tell of a key whose modifiers were let go first.
  portal.child.stdin!.write('down CTRL+SHIFT+n\n')
  await desktop.window('quick-note', ({ state }) => !state.isVisible)
  expect(portal.output().match(/asked/g)).toHaveLength(1)
})
