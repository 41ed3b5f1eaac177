import { expect, test } from 'vitest'
import { defaultHotkeys, displayHotkey, keyCodeToName, mergeHotkeys, normalizeHotkey } from './hotkeys'

test.each([
  ['Shift+Cmd+N', 'Meta+Shift+N'],
  ['Ctrl + Control+K', 'Ctrl+K'],
  ['Alt+Shift', 'Shift+Alt'],
  ['K', 'K'],
])('%s is compared as %s', (text, canonical) => expect(normalizeHotkey(text)).toBe(canonical))

test('a stored list keeps its keys and gains what came later', () => {
  const saved = defaultHotkeys(false).filter(({ action }) => action !== 'agent')
  saved[0] = { ...saved[0]!, key: 'Ctrl+J' }
  const merged = mergeHotkeys(saved, false)
  expect(merged[0]!.key).toBe('Ctrl+J')
  expect(merged.map(({ action }) => action)).toEqual(defaultHotkeys(false).map(({ action }) => action))
  expect(mergeHotkeys('damaged', true)).toHaveLength(12)
})

test('keys have the names that hotkey texts use', () => {
  expect([89, 49, 96, 112, 123, 111, 191, 12].map(keyCodeToName)).toEqual([
    'Y',
    '1',
    'n0',
    'f1',
    'f12',
    '/',
    '/',
    undefined,
  ])
  expect(displayHotkey('Shift+Meta+K', true)).toBe('⇧+⌘+K')
})
