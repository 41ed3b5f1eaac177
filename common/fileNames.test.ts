/*
 * Checks names by a table; its last row keeps 65 characters of three bytes, which with ".zip"
 * makes 199 of 200 bytes.
 */
import { expect, test } from 'vitest'
import { safeFileName } from './fileNames'

test.each([
  ['小明的笔记.html', '小明的笔记.html'],
  ['../x', '__x'],
  ['..', '_'],
  ['', '_'],
  ['C:\\a|b\n?.png', 'C__a_b__.png'],
  ['nul.txt', '_nul.txt'],
  ['字'.repeat(100) + '.zip', '字'.repeat(65) + '.zip'],
])('the file of %j is named %j', (text, name) => expect(safeFileName(text)).toBe(name))
