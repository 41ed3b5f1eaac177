// @vitest-environment jsdom
import { expect, test, vi } from 'vitest'
import { defaultHotkeys } from '@common/hotkeys'
import { snackbarService } from '@web/kit'
import { openDesktopPage } from '../testing/desktopPage'
import { captureKey, isBound } from './captureKey'
import { areDefaultHotkeys, changeHotkey } from './saveHotkeys'

const NONE_HELD = { ctrlKey: false, metaKey: false, shiftKey: false, altKey: false }
const UNSUPPORTED = { kind: 'refused', text: 'pages.Account.hotkey.info1' }

// The stored name comes from the key code, not from the sign typed: `!` with code 49 becomes `1`.
// Backspace removes even while Ctrl is held, because it is looked at before the modifiers. The
// last two keys have accepted places on the keyboard: one is refused as a dead key, the other
// because 226 has no name.
test.each([
  ['!', 'Digit1', 49, { ctrlKey: true, shiftKey: true }, { kind: 'key', key: 'Ctrl+Shift+1' }],
  ['F5', 'F5', 116, { altKey: true }, { kind: 'key', key: 'Alt+f5' }],
  ['Shift', 'ShiftLeft', 16, { shiftKey: true }, { kind: 'wait' }],
  ['Process', 'KeyK', 229, {}, { kind: 'wait' }],
  ['Backspace', 'Backspace', 8, { ctrlKey: true }, { kind: 'remove' }],
  ['k', 'KeyK', 75, {}, { kind: 'refused', text: 'pages.Account.hotkey.info' }],
  ['Enter', 'Enter', 13, { ctrlKey: true }, { kind: 'refused', text: 'pages.Hotkey.hotkeyAlreadyBind' }],
  ['K', 'KeyK', 75, { shiftKey: true }, { kind: 'refused', text: 'pages.Hotkey.belongsToTexts' }],
  [' ', 'Space', 32, { ctrlKey: true }, UNSUPPORTED],
  ['Dead', 'Quote', 222, { altKey: true }, UNSUPPORTED],
  ['<', 'IntlBackslash', 226, { ctrlKey: true }, UNSUPPORTED],
])('pressing "%s" at %s', (key, code, keyCode, held, capture) => {
  expect(captureKey({ key, code, keyCode, ...NONE_HELD, ...held })).toEqual(capture)
})

test('a key is found taken in any order of its modifiers', () => {
  // Asked of the Mac defaults: the first two are taken, but N with Meta alone is another key than
  // N with Shift too.
  const keys = ['Meta+Shift+N', 'Meta+Alt+A', 'Meta+N']
  expect(keys.map((key) => isBound(defaultHotkeys(true), key))).toEqual([true, true, false])
})

test('a key that the desktop refuses is reported and taken back, in the host too', async () => {
  const { host, root } = await openDesktopPage('linux')
  const error = vi.spyOn(snackbarService, 'error').mockReturnValue('')
  // The reason matters: with any other than `taken` the new key would stay.
  host.answers['get-refused-hotkeys'] = () => [{ action: 'open', reason: 'taken' }]
  await changeHotkey('open', 'Ctrl+J')
  expect(error).toHaveBeenCalledWith(expect.stringContaining('Ctrl+J'))
  expect(areDefaultHotkeys(root.hotkeys)).toBe(true)
  // The new key was sent before the desktop was asked, so the last message has to carry the old
  // keys again.
  expect(host.sent.at(-1)).toEqual({ channel: 'hotkey-change', payload: root.hotkeys })

  // The desktop still refuses `open` alone, which leaves the new key of `settings` in place.
  await changeHotkey('settings', 'Ctrl+P')
  expect(root.hotkeys.at(-1)).toMatchObject({ action: 'settings', key: 'Ctrl+P' })
})
