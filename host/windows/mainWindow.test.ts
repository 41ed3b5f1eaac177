/*
 * Runs the client on a simulated desktop and follows its main window from the first show through
 * closing, reloads and crashes to the end of the program. Commands stand for what the page says,
 * and told returns what the page was sent since it was last asked. Much of the work is
 * asynchronous, so settle comes before a look at the result, and the exit is polled for. Opening a
 * second client with the same folder plays a restart, since the stored settings live there.
 */
import { writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { beforeEach, expect, test, vi } from 'vitest'
import { openClient, settle } from '../testing/openClient'

// Vitest runs a function returned from beforeEach as a cleanup, and a spy is a function; void
// keeps it from being returned.
beforeEach(() => void vi.spyOn(console, 'log').mockReturnValue())

test('the loader covers the start until the main page has painted', async () => {
  const { desktop } = await openClient({ isShown: false })
  const [loader, main] = [desktop.window('loader'), desktop.window('main')]
  loader.finishLoading()
  main.finishLoading()
  expect([loader.state.isVisible, main.state.isVisible]).toEqual([true, false])
  expect(loader.state.bounds).toEqual(main.state.bounds)
  main.command('page-view', 'rendered')
  // Both windows are up at this point: a rendered page shows the main window, but the loader goes
  // only when the page has painted.
  expect([loader.isClosed, main.state.isVisible]).toEqual([false, true])
  main.command('page-view', 'painted')
  expect(loader.isClosed).toBe(true)
})

test('place and size survive a restart, unless their display is gone', async () => {
  const { desktop, folder } = await openClient()
  const place = { x: 700, y: 90, width: 800, height: 600 }
  desktop.window('main').setBounds(place)
  desktop.window('main').pressClose()

  const later = await openClient({ folder })
  expect(later.desktop.window('main').state.bounds).toEqual(place)
  const [display] = later.desktop.displays()
  const elsewhere = await openClient({
    folder,
    displays: [{ ...display!, bounds: { x: 0, y: 0, width: 640, height: 480 } }].map((small) => ({
      ...small,
      workArea: small.bounds,
    })),
  })
  // The saved place is off the small display, so the window is centred with its width kept: (640 -
  // 800) / 2 = -80.
  expect(elsewhere.desktop.window('main').state.bounds).toMatchObject({ x: -80, width: 800 })
})

test('a window that has outgrown its display with the scale is fitted into it', async () => {
  const { desktop } = await openClient()
  const [display] = desktop.displays()
  const area = { x: 0, y: 30, width: 700, height: 470 }
  // Changing the displays is enough to refit the open window. The work area starts at y 30, and
  // the window must end up inside that, not the full bounds.
  desktop.setDisplays([{ ...display!, bounds: { ...area, y: 0, height: 500 }, workArea: area, scale: 2 }])
  expect(desktop.window('main').state.bounds).toEqual(area)
})

// On Linux the window is hidden only if there is a panel and a signed-in user, the conditions for
// a tray icon to bring it back; otherwise it is minimised. The macOS row hides even without a
// user, and the ohos row minimises even with one.
test.each([
  { system: 'linux', hasPanel: true, isSignedIn: true, then: 'hidden' },
  { system: 'linux', hasPanel: false, isSignedIn: true, then: 'minimised' },
  { system: 'linux', hasPanel: true, isSignedIn: false, then: 'minimised' },
  { system: 'windows', hasPanel: true, isSignedIn: true, then: 'hidden' },
  { system: 'mac', hasPanel: true, isSignedIn: false, then: 'hidden' },
  { system: 'ohos', hasPanel: true, isSignedIn: true, then: 'minimised' },
] as const)(
  'closing on $system leaves the window $then (panel: $hasPanel, signed in: $isSignedIn)',
  async ({ isSignedIn, then, ...options }) => {
    const { desktop, told } = await openClient(options)
    const main = desktop.window('main')
    if (isSignedIn) main.command('appUser', { id: 7 })
    main.pressClose()
    await settle()
    expect(main.isClosed).toBe(false)
    // A minimised window still counts as visible here, so the two outcomes differ in both values.
    expect([main.state.isVisible, main.state.isMinimised]).toEqual(
      then === 'hidden' ? [false, false] : [true, true],
    )
    expect(told()).toContainEqual({ type: 'lock-on-window-leave' })

    desktop.activate()
    await settle()
    expect([main.state.isVisible, main.state.isMinimised]).toEqual([true, false])
    expect(told()).toContainEqual({ type: 'main-window-show' })
  },
)

test('where nothing brings a closed window back, the client ends with the last of its windows', async () => {
  // With neither a panel nor minimising, a closed window could not be reached again.
  const options = { hasPanel: false, knowsNoMinimising: true }
  const alone = await openClient(options)
  alone.desktop.window('main').pressClose()
  await vi.waitFor(() => expect(alone.program.exit).toHaveBeenCalledWith(0))

  const { desktop, program } = await openClient(options)
  const main = desktop.window('main')
  main.command('appUser', { id: 7 })
  // The keys that hide the window bring it back.
  for (const isVisible of [false, true]) {
    desktop.press('CommandOrControl+Shift+O')
    await settle()
    expect(main.state.isVisible).toBe(isVisible)
  }
  main.command('pin-memo-to-desk', { slug: 'a' })
  const pinned = desktop.window('pinned-memo')
  pinned.show()
  // The visible pinned memo keeps the client alive although the main window is hidden; destroying
  // it takes away the last window in sight.
  main.pressClose()
  await settle()
  expect([main.state.isVisible, desktop.hasQuit]).toEqual([false, false])
  pinned.destroy()
  await vi.waitFor(() => expect(program.exit).toHaveBeenCalledWith(0))
})

test('without a tray icon, closing the minimised window once more ends the client, as its desktop does', async () => {
  const { desktop, program } = await openClient({ hasPanel: false })
  const main = desktop.window('main')
  main.command('appUser', { id: 7 })
  main.command('pin-memo-to-desk', { slug: 'a' })
  const pinned = desktop.window('pinned-memo')
  pinned.show()
  // The first close minimises, which leaves isVisible true; the second really hides the window.
  // The client then lives on through the pinned memo alone, and hiding that is enough to end it.
  for (const isVisible of [true, false]) {
    main.pressClose()
    await settle()
    expect([main.state.isVisible, desktop.hasQuit]).toEqual([isVisible, false])
  }
  pinned.hide()
  await vi.waitFor(() => expect(program.exit).toHaveBeenCalledWith(0))

  const other = await openClient()
  other.desktop.quitFromOutside()
  await vi.waitFor(() => expect(other.program.exit).toHaveBeenCalledWith(0))
})

test('a start with the session shows nothing but the tray icon', async () => {
  const { desktop } = await openClient({ isLoginStart: true })
  const main = desktop.window('main')
  expect([desktop.windows.length, main.state.isMinimised]).toEqual([1, true])
  // Signing in brings the tray icon, and FirstShow waits for exactly that before it turns the
  // minimised window into a hidden one.
  main.command('appUser', { id: 7 })
  await settle()
  expect(main.state.isVisible).toBe(false)
})

test('a start with the session shows the window to whoever opens the client while it still loads', async () => {
  const { app, desktop } = await openClient({ isLoginStart: true, isShown: false })
  // Even an empty list of links counts as the user asking for the window. It has to come before
  // 'rendered', because the first show then decides between minimising and showing.
  app.events.openLinks([])
  const main = desktop.window('main')
  main.command('page-view', 'rendered')
  await settle()
  expect(main.state).toMatchObject({ isVisible: true, isMinimised: false })
})

test('a full-screen window leaves full screen before it hides', async () => {
  const { desktop } = await openClient({ system: 'mac' })
  const main = desktop.window('main')
  main.setFullScreen(true)
  await settle()
  main.pressClose()
  // Checked without settling first: full screen has been left, but the hiding is still to come.
  expect(main.state).toMatchObject({ isFullScreen: false, isVisible: true })
  await settle()
  expect(main.state.isVisible).toBe(false)
})

test('the shortcut hides the window in front, and brings forward one that is behind or hidden', async () => {
  const { desktop } = await openClient({ system: 'windows' })
  const main = desktop.window('main')
  main.command('appUser', { id: 7 })
  const press = async () => {
    desktop.press('CommandOrControl+Shift+O')
    await settle()
    return [main.state.isVisible, main.state.isFocused]
  }
  // The window stays visible but is no longer in front, so the first press must focus it, not hide
  // it.
  main.loseFocus()
  expect(await press()).toEqual([true, true])
  expect(await press()).toEqual([false, false])
  expect(await press()).toEqual([true, true])
})

test('what a page has said ends as the next one loads, and what is to open waits for one that can', async () => {
  const { app, desktop, told } = await openClient()
  const main = desktop.window('main')
  main.command('appUser', { id: 7 })
  // Has to be called again after each load, because a new page starts with nothing declared.
  const listen = () => {
    main.command('handled-messages', ['openMemo', 'reload'])
    main.command('deep-link:ready')
  }
  listen()
  main.command('main-window:dock-constraints', { minWidth: 1200 })
  main.startLoading()
  app.events.takeLinks(['kovra://memo/1'])
  for (const slug of ['a', 'b']) app.windowManager.mainWindow.openMemo(slug)
  app.windowManager.mainWindow.reload()
  // Loading drops the docked minimum of 1200 back to 380. The old page's 'reload' handler is gone
  // too, so the window reloads itself and the page is told nothing.
  expect(main.changes.findLast(({ kind }) => kind === 'minimum-size')).toMatchObject({ size: { width: 380 } })
  expect([told(), main.changes.at(-1)]).toEqual([[], { kind: 'reload' }])
  listen()
  // Only the later of the two memos was kept, and it arrives before the link although the link was
  // taken first.
  expect(told()).toEqual([
    { type: 'openMemo', data: 'b' },
    { type: 'open-deep-link', data: 'kovra://memo/1' },
  ])

  main.startLoading()
  app.windowManager.mainWindow.openMemo('a')
  // The waiting memo belonged to user 7, so the change to user 8 discards it.
  main.command('appUser', { id: 8 })
  listen()
  expect(told()).toEqual([])
})

test('the note after an update reaches a page that takes long to start', async () => {
  const { folder } = await openClient()
  writeFileSync(join(folder, 'config.json'), '{"appUpdated":true}')
  const { desktop, told } = await openClient({ folder })
  // The note is held back, not lost, until the page declares that it handles it.
  expect(told()).toEqual([])
  desktop.window('main').command('handled-messages', ['app-launch-with-updated'])
  expect(told()).toEqual([{ type: 'app-launch-with-updated', data: true }])
})

test('a page that hangs is ended when its window was closed, and the next one hears of the closing', async () => {
  const { desktop, told } = await openClient()
  const main = desktop.window('main')
  main.pressClose()
  expect(main.changes).toContainEqual({ kind: 'end-page-if-deaf' })
  main.crashPage('ended')
  // Discards what went to the page that hung, so the check below sees only what its successor
  // receives.
  told()
  main.command('handled-messages', ['lock-on-window-leave'])
  expect(told()).toEqual([{ type: 'lock-on-window-leave' }])
})

test('a page process that dies comes back; one that dies again and again ends the client', async () => {
  const { desktop, program } = await openClient()
  const main = desktop.window('main')
  const reloads = () => main.changes.filter(({ kind }) => kind === 'reload').length
  main.crashPage()
  main.crashPage()
  expect([reloads(), desktop.messages.length]).toEqual([2, 0])
  // The first two crashes were each answered with a reload and no message. The third adds no
  // reload: it shows a message and ends the client.
  main.crashPage()
  await vi.waitFor(() => expect(program.exit).toHaveBeenCalledWith(0))
  expect([reloads(), desktop.messages[0]?.title]).toEqual([2, '程序出现异常'])
})

test('a sign-in page of others has no road to the host, and only its last page is read', async () => {
  const { desktop } = await openClient()
  const main = desktop.window('main')
  main.command('openNewWindow', 'https://sign-in.example')
  const window = desktop.window(null)
  window.texts.set('pre', '{"code":0}')
  window.finishLoading()
  await settle()
  // This page has a "pre" as well, but its address is not the one that ends the sign-in, so
  // nothing is passed on.
  expect(main.sent.map(({ channel }) => channel)).toEqual([])
  window.load('https://service.example/apple_account/login_by_identity_token_web')
  window.finishLoading()
  await settle()
  // The session must come before the notice of closing, since the window is destroyed only after
  // its text was handed over.
  expect(main.sent).toEqual([
    { channel: 'apple-account-login-by-identity-token-web', message: { data: '{"code":0}' } },
    { channel: 'close-new-window', message: undefined },
  ])
})
