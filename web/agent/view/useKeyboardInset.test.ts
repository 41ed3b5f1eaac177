// @vitest-environment jsdom
import { afterEach, beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import { createApp, h } from 'vue'
import { useKeyboardInset } from './useKeyboardInset'

vi.mock('@web/services', () => ({ isNativeAppWebview: () => false }))

/** A chat on an Android phone whose window is 800 px high. */
function openChat() {
  vi.spyOn(navigator, 'userAgent', 'get').mockReturnValue('Android')
  vi.stubGlobal('innerHeight', 800)
  const place = document.body.appendChild(document.createElement('div'))
  const app = createApp({ setup: () => (useKeyboardInset('input'), () => h('input')) })
  app.mount(place)
  onTestFinished(() => app.unmount())
  return place.querySelector('input')!
}

const visibleHeight = () => document.documentElement.style.getPropertyValue('--app-visual-viewport-height')
const touch = () => document.dispatchEvent(new Event('touchstart'))

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

test.each<[string, (field: HTMLElement) => unknown, string]>([
  ['a tap that the system does not answer', (field) => (touch(), field.focus()), '464px'],
  [
    'a tap for which the system makes room',
    (field) => (touch(), field.focus(), vi.stubGlobal('innerHeight', 500)),
    '',
  ],
  ['a focus without a tap', (field) => field.focus(), ''],
  [
    'a tap and a height from the phone app',
    (field) => (touch(), field.focus(), window.__kovraSetKeyboardInset!(300)),
    '500px',
  ],
  ['a height that is no keyboard', () => window.__kovraSetKeyboardInset!(60), ''],
])('the room above the keyboard after %s', (_, act, height) => {
  act(openChat())
  vi.advanceTimersByTime(400)
  expect(visibleHeight()).toBe(height)
})

test('the room comes back when the keyboard goes', () => {
  const field = openChat()
  touch()
  field.focus()
  vi.advanceTimersByTime(400)
  field.blur()
  expect(visibleHeight()).toBe('')
})
