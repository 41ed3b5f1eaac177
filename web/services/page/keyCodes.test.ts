import { expect, test } from 'vitest'
import { keyCodeOf } from './keyCodes'

// What the client's web view says, beside the right code.
test.each([
  ['Russian', 'л', 'KeyK', 0, 75],
  ['Russian', 'ю', 'Period', 0, 190],
  ['Russian', '.', 'Slash', 190, 191],
  ['Hebrew', "'", 'KeyW', 222, 87],
  ['Arabic', '/', 'KeyL', 191, 76],
  ['Arabic', '~', 'KeyZ', 192, 90],
  ['Persian', '«', 'KeyL', 0, 76],
  ['French', 'w', 'KeyZ', 87, 87],
  ['French', 'é', 'Digit2', 0, 50],
  ['French', ')', 'Minus', 48, 0],
  ['German', '/', 'Digit7', 191, 55],
  ['German', 'ö', 'Semicolon', 0, 0],
  ['American', '<', 'Comma', 188, 188],
  ['American', '1', 'Numpad1', 97, 97],
  ['American', 'Enter', 'Enter', 13, 13],
  ['input method', 'л', 'KeyK', 229, 229],
])('%s: "%s" at %s', (_keyboard, key, code, given, right) =>
  expect(keyCodeOf({ key, code }, given)).toBe(right),
)
