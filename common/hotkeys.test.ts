import { expect, test } from 'vitest'
import {
  belongsToTexts,
  defaultHotkeys,
  displayHotkey,
  keyCodeToName,
  mergeHotkeys,
  normalizeHotkey,
} from './hotkeys'

test.each([
  ['Shift+Cmd+N', 'Meta+Shift+N'],
  ['Ctrl + Control+K', 'Ctrl+K'],
  ['Alt+Shift', 'Shift+Alt'],
  ['K', 'K'],
])('%s is compared as %s', (text, canonical) => expect(normalizeHotkey(text)).toBe(canonical))

test('a stored list keeps its keys and gains what came later', () => {
  const saved = defaultHotkeys(false).slice(0, -1)
  saved[0] = { ...saved[0]!, key: 'Ctrl+J' }
  const merged = mergeHotkeys(saved, false)
  expect(merged[0]!.key).toBe('Ctrl+J')
  expect(merged.map(({ action }) => action)).toEqual(defaultHotkeys(false).map(({ action }) => action))
  expect(mergeHotkeys('damaged', true)).toEqual(defaultHotkeys(true))
})

test('a key that writes or edits is no hotkey, also where it was stored as one', () => {
  const taken = (keys: string, isMac = false) => keys.split(' ').filter((key) => belongsToTexts(key, isMac))
  const ofTexts = 'Shift+K Shift+1 Shift+/ Shift+n1 Shift+left Ctrl+V Ctrl+Shift+Z Ctrl+left'
  expect(taken(ofTexts).join(' ')).toBe(ofTexts)
  expect(taken('Ctrl+K Ctrl+Shift+K Alt+V Ctrl+Alt+V Shift+f5 Meta+V')).toEqual([])
  expect(taken('Alt+K Shift+Alt+K Meta+V Ctrl+V Alt+Meta+A', true)).toEqual([
    'Alt+K',
    'Shift+Alt+K',
    'Meta+V',
  ])

  for (const isMac of [true, false])
    expect(mergeHotkeys(defaultHotkeys(isMac), isMac)).toEqual(defaultHotkeys(isMac))
  const [stored] = defaultHotkeys(false)
  expect(mergeHotkeys([{ ...stored, key: 'Shift+K' }], false)[0]).toEqual({ ...stored, key: '' })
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
