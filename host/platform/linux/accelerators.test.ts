/*
 * Checks the modifiers and key names that gtkAccelerator writes, and the null it gives for an
 * unknown modifier or a missing key.
 */
import { expect, test } from 'vitest'
import { gtkAccelerator } from './accelerators'

test.each([
  ['CommandOrControl+Shift+N', '<Primary><Shift>n'],
  ['CmdOrCtrl+,', '<Primary>comma'],
  ['Alt+Shift+A', '<Alt><Shift>a'],
  ['Ctrl++', '<Primary>plus'],
  ['F5', 'F5'],
  ['Meta+PageUp', '<Super>Page_Up'],
  ['Hyper+K', null],
  ['Ctrl+', null],
  ['', null],
])('"%s" is written for GTK as %s', (text, expected) => {
  expect(gtkAccelerator(text)).toBe(expected)
})
