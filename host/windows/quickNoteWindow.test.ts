/*
 * Drives the quick-note window through a whole client on an in-memory desktop: key presses, the
 * tray icon and page commands go in, and window state and sent messages come out. Two helpers
 * build on each other, one signing a user in, the other also waiting for the window and reporting
 * its page as rendered. Time is faked, so each test moves the clock itself past the delays it
 * depends on.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { WindowTransfer } from '@common/host/messages'
import type { MemoryWindow } from '../platform/memory'
import { openClient, type TestClientOptions } from '../testing/openClient'

const NEW_NOTE = 'CommandOrControl+Shift+N'

beforeEach(() => {
  vi.spyOn(console, 'log').mockReturnValue()
  // Date has to stand still with the timers: toggle() compares it with the moment when the text
  // last left the editor.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'setInterval', 'clearInterval', 'Date'] })
})
afterEach(() => void vi.useRealTimers())

/**
 * Moves the clock by nothing, but lets waiting promises and timers that are due run.
 */
const settle = () => vi.advanceTimersByTimeAsync(0)

/** A client whose user has just signed in. */
async function openSignedIn(options: TestClientOptions = {}) {
  const client = await openClient({ ...options, isShown: false })
  client.desktop.window('main').command('appUser', { id: 7 })
  const press = async () => {
    client.desktop.press(NEW_NOTE)
    await settle()
  }
  return { ...client, press }
}

/** The same, with a quick-note window that is ready. */
async function openWithNote(options: TestClientOptions = {}) {
  const client = await openSignedIn(options)
  // The window is made this long after sign-in, so looking for it earlier would find none.
  await vi.advanceTimersByTimeAsync(1000)
  const note = client.desktop.window('quick-note')
  note.command('page-view', 'rendered')
  return { ...client, note }
}

/**
 * Focus counts too: toggle() brings a visible window without the keys forward instead of hiding
 * it.
 */
const isOpen = ({ state }: MemoryWindow) => state.isVisible && state.isFocused

test('the shortcut shows and hides the window, also without the tray icon, and goes with the user', async () => {
  const { desktop, note, press } = await openWithNote()
  expect(note.state.isVisible).toBe(false)
  await press()
  expect([isOpen(note), note.sent.at(-1)?.message]).toEqual([true, { type: 'show' }])
  await press()
  expect(note.state.isVisible).toBe(false)
  desktop.trayIcon!.activate()
  // A close request only hides the window, so that it can come back at once.
  note.pressClose()
  await settle()
  expect([note.state.isVisible, note.isClosed]).toEqual([false, false])

  desktop.window('main').command('trayFeatureChange', 'close')
  await press()
  expect([desktop.trayIcon, isOpen(note)]).toEqual([null, true])

  desktop.window('main').command('appUser', '')
  expect(note.isClosed).toBe(true)
  await press()
  expect(desktop.windows.map(({ role }) => role)).not.toContain('quick-note')
})

test.each([
  ['being stored', ['press', 'store']],
  ['about to show in its place', ['store', 'press']],
])('the shortcut begins the next note while the last one is %s', async (_, steps) => {
  const { note, press } = await openWithNote()
  await press()
  note.command('tray-unsaved', true)
  // Going from unsaved to saved stamps the moment the text left. The clock stays put, so the next
  // press falls within the 500 ms in which it means a new note.
  note.command('tray-unsaved', false)
  for (const step of steps)
    if (step === 'press') await press()
    else note.command('tray-memo-created', { slug: 'local_1' })
  expect(isOpen(note)).toBe(true)
  // Beginning the next note cleared both that stamp and the coming memo, so this press hides the
  // window again.
  await press()
  expect(note.state.isVisible).toBe(false)
})

test('asked for before its page can take a key, the window comes once it can', async () => {
  const { desktop, press } = await openSignedIn()
  await press()
  const note = desktop.window('quick-note')
  expect(note.state.isVisible).toBe(false)
  note.command('page-view', 'rendered')
  expect(isOpen(note)).toBe(true)

  await press()
  // A page that loads anew can't take keys, so the press after this is only remembered until the
  // page has rendered.
  note.startLoading()
  await press()
  expect(note.state.isVisible).toBe(false)
  note.command('page-view', 'rendered')
  expect(isOpen(note)).toBe(true)
})

test('the window grows with its text as far as the display goes, and returns to the size its user gave it', async () => {
  const { desktop, note, press, folder } = await openWithNote()
  const grow = async (height: number) => {
    note.command('resize-tray', { height })
    await settle()
    return note.state.bounds.height
  }
  note.setBounds({ x: 100, y: 300, width: 500, height: 450 })
  await press()
  // The user's 450 is the lower limit, so 200 changes nothing. The top edge stays at 300, and 2000
  // is cut to what fits below it.
  expect([await grow(200), await grow(600), await grow(650), await grow(2000)]).toEqual([450, 600, 650, 740])
  await vi.advanceTimersByTimeAsync(1000)
  desktop.window('main').command('setNewNoteCloseAfterPublish', true)
  note.command('tray-memo-created', { slug: 'local_1' })
  expect([note.state.isVisible, note.state.bounds]).toEqual([
    false,
    { x: 100, y: 300, width: 500, height: 450 },
  ])

  await press()
  await grow(700)
  // The text never asked for 500, so this counts as the user's choice and replaces 450 as the
  // lower limit.
  note.setBounds({ height: 500 })
  await settle()
  expect(await grow(300)).toBe(500)
  await vi.advanceTimersByTimeAsync(1000)

  const later = await openWithNote({ folder })
  expect(later.note.state.bounds).toEqual({ x: 100, y: 300, width: 500, height: 500 })
})

test('the main page hears of a new note at once, or as soon as it has started again', async () => {
  const { desktop, note } = await openWithNote()
  const main = desktop.window('main')
  const syncs = () =>
    main.sent.filter(({ message }) => (message as { type?: string })?.type === 'sync-now').length
  main.command('handled-messages', ['sync-now'])
  note.command('tray-memo-created', { slug: 'local_1' })
  expect(syncs()).toBe(1)
  main.crashPage()
  note.command('tray-memo-created', { slug: 'local_2' })
  await settle()
  expect(syncs()).toBe(1)
  main.command('handled-messages', ['sync-now'])
  // The repeated announcement must not deliver the waiting message twice.
  main.command('handled-messages', ['sync-now'])
  expect(syncs()).toBe(2)
})

test('a draft of the main window arrives where its editor stood', async () => {
  const { desktop, note } = await openWithNote()
  // Not awaited yet: the answer comes only after the note page has reported its result below.
  const isTaken = desktop
    .window('main')
    .request('editor:detach-draft', { content: '<p>milk</p>', files: [], anchor: { x: 400, y: 250 } })
  await settle()
  // The anchor gives only the corner; the size is the window's own, here the smallest allowed.
  expect([isOpen(note), note.state.bounds]).toEqual([true, { x: 400, y: 250, width: 380, height: 400 }])
  const transfer = note.sent.find(({ channel }) => channel === 'window-transfer')!.message as WindowTransfer
  expect(transfer.data).toEqual({ content: '<p>milk</p>', files: [] })
  note.command('window-transfer:result', { id: transfer.id, ok: true })
  expect(await isTaken).toBe(true)
})

test('a page that dies starts anew, but not for ever', async () => {
  const { desktop, note, press } = await openWithNote()
  await vi.advanceTimersByTimeAsync(20_000)
  note.command('pin', true)
  await settle()
  expect(note.state.isOnTop).toBe(true)
  note.crashPage()
  // The reloaded page starts unpinned, so the window must drop its place on top as well.
  expect([note.isClosed, note.state.isOnTop]).toEqual([false, false])
  note.crashPage()
  expect(note.isClosed).toBe(true)
  // Giving up also forgot the window, so the shortcut makes a new one.
  await press()
  expect(desktop.window('quick-note').isClosed).toBe(false)
})

test('on HarmonyOS the main window comes first, and the note stays on top only while it is open', async () => {
  const { desktop, note } = await openWithNote({ system: 'ohos' })
  const main = desktop.window('main')
  main.command('page-view', 'rendered')
  main.minimise()
  desktop.trayIcon!.activate()
  expect([main.state.isMinimised, note.state.isVisible]).toEqual([false, false])
  // The note waits 200 ms for the main window to come up.
  await vi.advanceTimersByTimeAsync(200)
  expect([isOpen(note), note.state.isOnTop]).toEqual([true, true])
  note.command('closeTrayWindow')
  // Passes both repeated raises, at 100 and 400 ms, which must leave a hidden note alone.
  await vi.advanceTimersByTimeAsync(1000)
  expect([note.state.isVisible, note.state.isOnTop]).toEqual([false, false])
})
