// @vitest-environment jsdom
import { expect, onTestFinished, test, vi } from 'vitest'
import { createServices, usePageServices } from '@web/services'
import { createTestPage, SimulatedBrowser } from '@web/services/testing'
import { watchIdle } from './idleWatch'

test('who is busy in another window is not idle, a night there counts too, and so does time under a clock set back', async () => {
  vi.useFakeTimers()
  onTestFinished(() => void vi.useRealTimers())
  const browser = new SimulatedBrowser()
  const elsewhere = browser.openWindow().openChannel('kovra-activity')
  usePageServices(createServices(browser.openWindow(), createTestPage()))
  const onIdle = vi.fn()
  watchIdle(60_000, onIdle)
  for (let times = 0; times < 3; times++) {
    await vi.advanceTimersByTimeAsync(50_000)
    elsewhere.post(null)
  }
  await vi.advanceTimersByTimeAsync(0)
  expect(onIdle).not.toHaveBeenCalled()
  vi.setSystemTime(Date.now() + 8 * 3600_000)
  elsewhere.post(null)
  await vi.advanceTimersByTimeAsync(0)
  expect(onIdle).toHaveBeenCalledOnce()

  watchIdle(60_000, onIdle)
  vi.setSystemTime(Date.now() - 8 * 3600_000)
  await vi.advanceTimersByTimeAsync(70_000)
  expect(onIdle, 'with a clock that was set back').toHaveBeenCalledTimes(2)
})
