/** What a user does with the window of the real client. Unless a test starts a panel, its icon has no place. */
import { mkdtemp, readFile, rm, writeFile } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { projectFolder } from '../support/build'
import { startDesktop, type TestDesktop } from '../support/desktop'
import { startPanel } from '../support/panel'
import { run, until } from '../support/processes'

let desktop: TestDesktop
let folder: string

const start = () => startDesktop({ environment: { KOVRA_DATA: folder } })
const settingsFile = () => join(folder, 'config.json')
const mainState = async () => (await desktop.window('main')).state
const isShown = async () => {
  const { isVisible, isMinimised } = await mainState()
  return isVisible && !isMinimised
}

beforeAll(async () => {
  folder = await mkdtemp(join(tmpdir(), 'kovra-data-'))
  await writeFile(settingsFile(), 'not the settings {')
  desktop = await start()
})

afterAll(async () => {
  await desktop?.stop()
  await rm(folder, { recursive: true, force: true })
})

test('with settings that are no JSON the client starts, and keeps what the file held', async () => {
  await until('the main window', isShown)
  await until('the loader to leave', async () => (await desktop.ask('windows', null)).length === 1)
  expect(await readFile(`${settingsFile()}.bad`, 'utf8')).toBe('not the settings {')
})

test('malformed messages of a page do no harm', async () => {
  const page = await desktop.page()
  for (const payload of [null, 7, '{"', [null], { id: {} }])
    for (const channel of ['appUser', 'hotkey-change', 'page-console', 'openNewWindow', 'no such channel'])
      await page.tellHost(channel, payload)
  expect(await page.askHost('get-os-version')).toMatchObject({ platform: 'linux' })
})

test('closing leaves the window within reach, and the shortcut brings it back and sends it away', async () => {
  const press = () => desktop.display.command('xdotool', 'key', 'ctrl+shift+o')
  await desktop.display.command('wmctrl', '-c', 'kovra')
  await until('the window to be minimised', async () => (await mainState()).isMinimised)
  // On a busy machine the client may not have taken its keys yet.
  await until('the window to come back', async () => {
    await press()
    return until('the key to act', isShown, 8000).catch(() => false)
  })
  await until('the focus', async () => (await mainState()).isFocused)
  await desktop.display.command('wmctrl', '-s', '1')
  await press()
  await until('the window on the workspace in sight', async () =>
    /^\S+ +1 .*kovra$/m.test(await desktop.display.command('wmctrl', '-l')),
  )
  await until('the focus there', async () => (await mainState()).isFocused)
  await press()
  await until('the window to leave', async () => !(await isShown()))
})

test('a second start brings the window forward, hands over its link, and ends', async () => {
  const page = await desktop.page()
  await page.run(() => {
    const heard: unknown[] = []
    Object.assign(window, { heard })
    document.addEventListener('kovra:from-bridge', (event) =>
      heard.push(JSON.parse((event as CustomEvent<string>).detail)),
    )
  })
  await page.tellHost('deep-link:ready')
  const second = run(process.execPath, [join(projectFolder, 'dist/host/main.mjs'), 'kovra://memo/笔记 1'], {
    env: { ...desktop.display.environment, KOVRA_DATA: folder },
  })
  expect(await second.ended).toBe(0)
  await until('the window to come forward', isShown)
  const links = () =>
    page.run(() =>
      (window as unknown as { heard: { message?: { type: string; data: string } }[] }).heard
        .filter(({ message }) => message?.type === 'open-deep-link')
        .map(({ message }) => message?.data),
    )
  await until('the link', async () => (await links()).length > 0)
  expect(await links()).toEqual(['kovra://memo/笔记 1'])
})

test('the language of the user reaches the menus', async () => {
  const page = await desktop.page()
  const { id } = await desktop.window('main')
  await page.tellHost('appLanguageChange', 'en')
  await until('English menus', async () => (await desktop.ask('menu', { window: id })).includes('File'))
  await page.tellHost('appLanguageChange', 'zh')
  await until('Chinese menus', async () => (await desktop.ask('menu', { window: id })).includes('文件'))
})

test('place and size survive a quit and a new start, and so does what the page does last', async () => {
  const page = await desktop.page()
  await page.run(() =>
    document.addEventListener('kovra:from-bridge', (event) => {
      if (event instanceof CustomEvent && event.detail.includes('lock-on-window-leave'))
        localStorage.setItem('heard-last', 'the window is left')
    }),
  )
  await desktop.display.command('wmctrl', '-r', 'kovra', '-e', '0,90,70,800,600')
  await until('the new size', async () => (await mainState()).bounds.width === 800)
  const { bounds } = await mainState()
  await desktop.stop()
  desktop = await start()
  await until('the main window', isShown)
  // The window manager tells the place a moment after it shows the window.
  await expect.poll(async () => (await mainState()).bounds).toEqual(bounds)
  const restarted = await desktop.page()
  expect(await restarted.run(() => localStorage.getItem('heard-last'))).toBe('the window is left')
})

test('the windows name the action by which GNOME quits the client', async () => {
  const { activeWindow, command } = desktop.display
  await desktop.startAgain()
  await desktop.window('main', ({ state }) => state.isFocused)
  const names = ['_GTK_UNIQUE_BUS_NAME', '_GTK_APPLICATION_OBJECT_PATH']
  const properties = await command('xprop', '-id', await activeWindow(), ...names)
  const [program, path] = [...properties.matchAll(/"(.*)"/g)].map(([, value]) => value!)
  const quit = `const { Gio, GLib } = imports.gi
    const parameters = new GLib.Variant('(sava{sv})', ['quit', [], {}])
    const bus = Gio.bus_get_sync(Gio.BusType.SESSION, null)
    bus.call_sync(ARGV[0], ARGV[1], 'org.gtk.Actions', 'Activate', parameters, null, 0, -1, null)`
  await command('gjs', '-c', quit, program!, path!)
  expect(await desktop.client.ended).toBe(0)
  await desktop.stop()
  desktop = await start()
})

test('with a panel the client hides when closed, and icon and menu bring it back; notices say their text as it is', async () => {
  const panel = await startPanel(desktop.display)
  const page = await desktop.page()
  await page.tellHost('trayFeatureChange', 'openApp')
  await page.tellHost('appUser', { id: 1, name: 'Ana', language: 'en' })
  expect(await panel.icon).toBe('2 kovra')
  const close = async () => {
    // The window manager learns of a window a moment after the client has shown it.
    await until('the window on the desktop', async () =>
      (await desktop.display.command('wmctrl', '-x', '-l')).includes('kovra'),
    )
    await desktop.display.command('wmctrl', '-x', '-c', 'kovra')
    await until('the window to hide', async () => !(await mainState()).isVisible)
  }
  await close()
  await panel.click()
  await until('the window to come back', isShown)

  await close()
  await expect.poll(panel.menu).toContain('Quit')
  await panel.choose('Open kovra')
  await until('the focus', async () => (await mainState()).isFocused)
  await page.tellHost('handled-messages', ['load-account'])
  await expect.poll(panel.menu).toContain('Preferences')

  const notice = panel.notice()
  await page.tellHost('send-notification', { title: 'Sums', body: '1 < 2 & <b>3</b>' })
  expect(await notice).toBe('Sums: 1 &lt; 2 &amp; &lt;b&gt;3&lt;/b&gt;')
  panel.stop()
})

const painted = async () =>
  (await readFile(join(folder, 'log', 'main-message.log'), 'utf8')).split('page-view painted').length

// The last ones: the driver of the pages does not survive them.
test('who closes a page that hangs finds a new one', async () => {
  const page = await desktop.page()
  const before = await painted()
  await page.run(() => {
    const hang = () => {
      for (;;);
    }
    setTimeout(hang)
  })
  await desktop.display.command('wmctrl', '-x', '-c', 'kovra')
  await until('the window to leave', async () => !(await isShown()))
  await desktop.startAgain()
  await until('a new page', async () => (await painted()) > before)
})

test('a page process that dies comes back by itself', async () => {
  const before = await painted()
  await desktop.ask('page.crash', { window: (await desktop.window('main')).id })
  await until('a new page', async () => (await painted()) > before)
  expect(await desktop.ask('messages', null)).toEqual([])
})
