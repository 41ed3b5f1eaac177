// @vitest-environment jsdom
import { expect, test, vi } from 'vitest'
import { blinkCaret } from './caret'

// Fake timers make each blink exact, so a step of 599 ms and one of 1 ms show both sides of the
// change.
test('the caret blinks while somebody writes, and stands there once they rest', () => {
  vi.useFakeTimers()
  document.body.innerHTML = '<input id="text"><input id="other"><button>'
  const text = document.getElementById('text')!
  const press = () => text.dispatchEvent(new KeyboardEvent('keydown', { bubbles: true }))
  const isThere = (element = text) => element.style.caretColor !== 'transparent'
  const after = (ms: number) => (vi.advanceTimersByTime(ms), isThere())
  blinkCaret({ intervalMs: 600, restsAfterMs: 10_000 })

  text.focus()
  expect([after(599), after(1), after(600), after(600)]).toEqual([true, false, true, false])
  // A key press brings the caret back and starts a full interval again.
  press()
  expect([isThere(), after(599), after(1)]).toEqual([true, true, false])
  document.getElementById('other')!.focus()
  expect(isThere()).toBe(true)

  text.focus()
  // Blinks fall every 600 ms, so the one at 10,200 ms finds the rest time over and sets no further
  // timer.
  after(12_000)
  expect([isThere(), vi.getTimerCount()]).toEqual([true, 0])
  document.querySelector('button')!.focus()
  after(600)
  expect(vi.getTimerCount()).toBe(0)
})
