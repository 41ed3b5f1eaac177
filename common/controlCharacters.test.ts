/*
 * Checks with one text that tabs and line ends survive, and that the report is sorted by code, not
 * by place in the text.
 */
import { expect, test } from 'vitest'
import { reportControlChars, stripControlChars } from './controlCharacters'

test('control characters are told and removed, tabs and line ends are not', () => {
  const text = 'a\x1b\tb\x00\n\x00'
  expect(stripControlChars(text)).toBe('a\tb\n')
  expect(reportControlChars(text)).toEqual([
    { code: 0, hex: '\\x00', unicode: 'U+0000', name: 'NUL', count: 2 },
    { code: 27, hex: '\\x1B', unicode: 'U+001B', name: 'ESC', count: 1 },
  ])
})
