// @vitest-environment jsdom
import { beforeEach, expect, test, vi } from 'vitest'
import { createApp } from 'vue'
import { SimulatedBrowser } from '@web/services/testing'
import { createPageStore, useRootStore } from '@web/store'
import { listenToHotkeys } from './hotkeys'

/**
 * `vi.mock` is moved above the imports, so its factory can only use a spy that is hoisted as well.
 */
const { search } = vi.hoisted(() => ({ search: vi.fn() }))
// Both actions share the spy, so a run of `save` would show in the count of calls too.
vi.mock('../features', () => ({ features: [{ hotkeys: { search, save: search } }] }))

const press = (keyCode: number, modifiers: KeyboardEventInit = { ctrlKey: true }) => {
  // Without `cancelable`, `preventDefault` would have no effect, and the answer, whether the
  // listener took the key, would always be false.
  const event = new KeyboardEvent('keydown', { keyCode, cancelable: true, ...modifiers })
  window.dispatchEvent(event)
  return event.defaultPrevented
}
const K = 75
const L = 76
const DIGIT_7 = 55
const DIGIT_8 = 56
const ENTER = 13

beforeEach(() => {
  search.mockClear()
  createApp({}).use(createPageStore(new SimulatedBrowser().openWindow().storage))
})

test('a feature hears its hotkey as the user chose it, and no other', () => {
  const stop = listenToHotkeys()
  expect([press(K), press(K, {}), press(K, { ctrlKey: true, shiftKey: true }), press(ENTER)]).toEqual([
    true,
    false,
    false,
    false,
  ])
  // The order and the name "Control" don't matter: the saved key and the pressed one both go
  // through `normalizeHotkey`.
  useRootStore().saveHotkeys([{ action: 'search', key: 'Shift+Control+K' }])
  expect([press(K), press(K, { ctrlKey: true, shiftKey: true })]).toEqual([false, true])
  // Of the six presses so far, only the two that were answered with true ran it.
  expect(search).toHaveBeenCalledTimes(2)
  stop()
  expect(press(K, { ctrlKey: true, shiftKey: true })).toBe(false)
})

test('a sign behind Shift or AltGr is that sign on a key for digits, and a letter on a key for letters', () => {
  const stop = listenToHotkeys()
  useRootStore().saveHotkeys([{ action: 'search', key: 'Ctrl+=' }])
  const equals = { ctrlKey: true, shiftKey: true, key: '=' }
  // On the digit key the sign is tried without Shift, as "Ctrl+=". On L the name is a letter, so
  // the sign is not tried.
  expect([press(DIGIT_7, equals), press(L, equals)]).toEqual([true, false])
  useRootStore().saveHotkeys([{ action: 'search', key: 'Ctrl+\\' }])
  // Shift isn't held here: "\" counts as a shifted sign by itself.
  expect(press(DIGIT_8, { ctrlKey: true, key: '\\' })).toBe(true)
  stop()
})

test('text that is being composed triggers nothing', () => {
  const stop = listenToHotkeys()
  expect(press(K, { ctrlKey: true, isComposing: true })).toBe(false)
  stop()
})

test('behind the lock screen no hotkey works', () => {
  vi.spyOn(console, 'info').mockImplementation(() => {})
  useRootStore().setLock(1)
  const stop = listenToHotkeys()
  expect(press(K)).toBe(false)
  stop()
})
