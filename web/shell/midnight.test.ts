import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { everyMidnight } from './midnight'

beforeEach(() => void vi.useFakeTimers({ now: new Date(2026, 2, 10, 22) }))
afterEach(() => void vi.useRealTimers())

test('a new day is noticed at its first moment, and soon after a night in which the device slept', () => {
  const run = vi.fn()
  const end = everyMidnight(run)
  vi.advanceTimersByTime(2 * 3_600_000 - 1)
  expect(run).not.toHaveBeenCalled()
  vi.advanceTimersByTime(1)
  expect(run).toHaveBeenCalledTimes(1)

  // Timers stand still meanwhile.
  vi.setSystemTime(new Date(2026, 2, 12, 8))
  vi.advanceTimersByTime(60_000)
  expect(run).toHaveBeenCalledTimes(2)
  end()
  vi.advanceTimersByTime(48 * 3_600_000)
  expect(run).toHaveBeenCalledTimes(2)
})
