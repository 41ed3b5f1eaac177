import { expect, test } from 'vitest'
import { openSignedIn, pass, useSimulatedTime } from '../../testing/signedInClient'

useSimulatedTime()

async function openPinning(folder?: string) {
  const client = await openSignedIn({ folder })
  const windows = () => client.desktop.windows.filter(({ role }) => role === 'pinned-memo')
  /** Pins a memo, whose page then asks for its window. */
  async function pin(slug: string, more: object = {}, height = 300) {
    client.main.command('pin-memo-to-desk', { slug, ...more })
    const window = windows().at(-1)!
    window.command('show-memo-window', { height, initial: true })
    await pass()
    return window
  }
  return { ...client, windows, pin }
}

test('a memo has one window, by its local slug and by that of the service', async () => {
  const { pin, windows } = await openPinning()
  const window = await pin('local_1')
  await pin('aB3', { localSlug: 'local_1' })
  window.command('pin-window:slug-changed', { slug: 'aB3' })
  await pin('aB3')
  await pin('local_1')
  expect(windows()).toEqual([window])
})

test('a window is as high as its memo, until the user has chosen a size', async () => {
  const { pin } = await openPinning()
  const tall = await pin('a', { anchor: { x: 1800, y: 900 } }, 800)
  expect(tall.state.bounds).toEqual({ x: 1540, y: 392, width: 380, height: 648 })
  const short = await pin('b', {}, 120)
  expect([short.state.bounds.height, short.options.sharesProcessWith]).toEqual([210, tall])
  short.command('show-memo-window', { height: 400, grow: true })
  short.command('pin-window:min-height', { minHeight: 420 })
  await pass(400)
  expect([short.state.bounds.height, (await pin('c')).state.bounds.height]).toEqual([420, 300])

  short.happen({ kind: 'bounds', bounds: { width: 500, height: 450 } })
  await pass(400)
  expect((await pin('d')).state.bounds).toMatchObject({ width: 500, height: 450 })

  // Dragged to the edge of the screen, and back.
  for (const bounds of [
    { width: 960, height: 1000 },
    { width: 380, height: 420 },
  ]) {
    short.happen({ kind: 'bounds', bounds })
    await pass(400)
  }
  expect((await pin('e')).state.bounds).toMatchObject({ width: 380, height: 420 })
})

test('the keys that a pinned memo names open it in the client, whose shortcut they are elsewhere', async () => {
  const { pin, desktop, main, told } = await openPinning()
  main.command('handled-messages', ['openMemo'])
  const pinned = await pin('a')
  desktop.press('CommandOrControl+Shift+O')
  expect([main.state.isVisible, told()]).toEqual([true, [{ type: 'openMemo', data: 'a' }]])
  pinned.loseFocus()
  main.focus()
  desktop.press('CommandOrControl+Shift+O')
  expect(main.state.isVisible && !main.state.isMinimised).toBe(false)
})

test('a spare window takes the next memo, and all go with their user', async () => {
  const first = await openPinning()
  await first.pin('a')
  const { main, windows, pin } = await openPinning(first.folder)
  await pass(8000)
  const [spare] = windows()
  spare!.command('pin-window:ready')
  expect([spare!.address, spare!.state.isVisible]).toEqual([
    'kovra://./index.html/#/pin_window/__warm__',
    false,
  ])
  expect(await pin('b')).toBe(spare)
  expect([spare!.sent.at(-1)?.message, spare!.state.isVisible]).toEqual([{ type: 'open', slug: 'b' }, true])
  await pass(1500)
  expect(windows()).toHaveLength(2)
  await pin('c')
  main.command('appUser', '')
  await pass(10_000)
  expect(windows()).toEqual([])
})

/** A client whose quick note has just been stored, and waits for its pinned window. */
async function storeQuickNote() {
  const { desktop, windows } = await openPinning()
  desktop.press('CommandOrControl+Shift+N')
  const note = desktop.window('quick-note')
  note.command('page-view', 'rendered')
  note.command('tray-memo-created', { slug: 'local_1' })
  return { desktop, note, windows }
}

test('a saved quick note stays in its place, and its window keeps the keys until its user has seen that', async () => {
  const { note, windows } = await storeQuickNote()
  const [pinned] = windows()
  expect([note.state.isVisible, pinned!.state.isVisible]).toEqual([true, false])
  pinned!.command('show-memo-window', { height: 90, initial: true })
  expect([note.state.isFocused, pinned!.state.isVisible]).toEqual([true, true])
  expect(pinned!.state.bounds).toEqual(note.state.bounds)
  await pass(2500)
  expect(note.state.isVisible).toBe(false)

  expect(pinned!.state.isFocused).toBe(true)
  pinned!.command('pin-window:new-note')
  expect([note.state.isFocused, note.state.bounds.x]).toEqual([true, pinned!.state.bounds.x + 24])
})

test.each(['before', 'after'])('a saved quick note takes no keys from who left %s it shows', async (when) => {
  const { note, windows } = await storeQuickNote()
  const [pinned] = windows()
  if (when === 'before') note.loseFocus()
  pinned!.command('show-memo-window', { height: 90, initial: true })
  if (when === 'after') note.loseFocus()
  await pass(0)
  expect([note.state.isVisible, pinned!.state.isVisible, pinned!.state.isFocused]).toEqual([
    false,
    true,
    false,
  ])
})

test.each([
  ['before', ['write', 'show']],
  ['just after', ['show', 'write']],
  ['two seconds after', ['show', 'wait', 'write']],
  ['and stores it before', ['write', 'store', 'show']],
])('who begins the next quick note %s the last one shows keeps its window', async (_, steps) => {
  const { note, windows } = await storeQuickNote()
  const [pinned] = windows()
  for (const step of steps)
    if (step === 'wait') await pass(2000)
    else if (step === 'write') note.command('tray-unsaved', true)
    else if (step === 'store') {
      note.command('tray-unsaved', false)
      note.command('tray-memo-created', { slug: 'local_2' })
    } else pinned!.command('show-memo-window', { height: 90, initial: true })
  await pass(2500)
  note.command('tray-memo-created', { slug: 'local_2' })
  const shown = windows().filter(({ state }) => state.isVisible)
  expect([note.state.isFocused, pinned!.isClosed, shown]).toEqual([true, true, []])
})

test('the keys for a new note leave the last one where it just came to stand', async () => {
  const { desktop, note, windows } = await storeQuickNote()
  const [pinned] = windows()
  pinned!.command('show-memo-window', { height: 90, initial: true })
  desktop.press('CommandOrControl+Shift+N')
  await pass(2500)
  expect([note.state.isFocused, pinned!.state.isVisible]).toEqual([true, true])
})

test('a quick note lies over a memo that is kept on top in its place, and leaves no window below it', async () => {
  const { desktop, note, windows } = await storeQuickNote()
  const openNote = () => desktop.press('CommandOrControl+Shift+N')
  const [pinned] = windows()
  pinned!.command('show-memo-window', { height: 90, initial: true })
  await pass(2500)
  openNote()
  expect(note.state.isOnTop).toBe(false)
  openNote()
  pinned!.command('set-window-on-top', { pinned: true })
  openNote()
  expect(note.state.isOnTop).toBe(true)
  note.loseFocus()
  await pass()
  expect(note.state.isOnTop).toBe(false)
  for (const slug of ['local_2', 'local_3']) {
    openNote()
    await pass()
    note.command('pin', true)
    note.command('pin', false)
    expect([note.state.isOnTop, note.state.isFocused]).toEqual([true, true])
    note.command('tray-memo-created', { slug })
    windows().at(-1)!.command('show-memo-window', { height: 90, initial: true })
  }
  expect([note.state.isOnTop, note.state.isFocused]).toEqual([true, true])
  await pass(2500)
  expect([note, ...windows()].filter(({ state }) => state.isVisible)).toEqual([pinned])
})

test('a pinned quick note comes down for its memo, and is on top again for the next one', async () => {
  const { note, windows } = await storeQuickNote()
  note.command('pin', true)
  windows()[0]!.command('show-memo-window', { height: 90, initial: true })
  expect([note.state.isVisible, note.state.isOnTop]).toEqual([true, false])
  note.command('tray-unsaved', true)
  expect(note.state.isOnTop).toBe(true)
})

test('a memo that is kept on top as soon as it shows in the place of its quick note stays there', async () => {
  const { windows } = await storeQuickNote()
  const [pinned] = windows()
  pinned!.command('show-memo-window', { height: 90, initial: true })
  pinned!.command('set-window-on-top', { pinned: true })
  await pass(2500)
  expect([pinned!.isClosed, pinned!.state.isVisible]).toEqual([false, true])
})

test('who has put the saved quick note away already does not get it back', async () => {
  const { note, windows } = await storeQuickNote()
  const [pinned] = windows()
  note.pressClose()
  await pass(0)
  pinned!.command('show-memo-window', { height: 90, initial: true })
  expect([note.state.isVisible, pinned!.isClosed, windows()]).toEqual([false, true, []])
})

test.each([
  ['a page with nothing unsaved', ['pin-window:close-ready'], 0, true],
  ['a page that does not answer', [1500, 'pin-window:close-ready'], 0, false],
  ['a save that is done', ['pin-window:unsaved', 5000, 'pin-window:close-ready'], 0, true],
  [
    'a save that fails',
    ['pin-window:unsaved', 'pin-window:close-cancelled', 'pin-window:close-ready'],
    0,
    false,
  ],
  ['a save that takes too long', ['pin-window:unsaved', 30_000, 'pin-window:close-ready'], 0, false],
  ['a user who cancels', ['pin-window:unsaved', 'pin-window:close-ready'], 2, false],
])('closing, with %s', async (_, steps, button, isClosed) => {
  const { pin, desktop } = await openPinning()
  const window = await pin('a')
  desktop.answers.messages.push({ button })
  window.pressClose()
  window.command('close-window')
  for (const step of steps) {
    if (typeof step === 'string') window.command(step)
    await pass(typeof step === 'number' ? step : 0)
  }
  expect(window.isClosed).toBe(isClosed)
  expect(window.sent.filter(({ channel }) => channel === 'pin-window:before-close')).toHaveLength(1)
})

test('a page that hangs cannot keep its window, and one that died starts anew', async () => {
  const { pin } = await openPinning()
  const [hanging, dead] = [await pin('a'), await pin('b')]
  hanging.stopResponding()
  hanging.pressClose()
  dead.crashPage()
  await pass(1500)
  expect([hanging.isClosed, dead.isClosed, dead.changes.at(-1)]).toEqual([true, false, { kind: 'reload' }])
})

test('a deleted memo hides its window, which comes back with it or closes', async () => {
  const window = await (await openPinning()).pin('a')
  window.command('memo-deleted')
  window.command('show-memo-window', { height: 300, initial: true })
  await pass(3900)
  expect(window.state.isVisible).toBe(false)
  window.command('memo-delete-undone')
  await pass(5000)
  expect([window.state.isVisible, window.state.isFocused]).toEqual([true, false])
  window.command('memo-deleted')
  await pass(4000)
  expect(window.isClosed).toBe(true)
})
