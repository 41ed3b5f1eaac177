/*
 * Checks on a fake clock that a failing step is both recorded and rethrown, and that memory
 * warnings depend on the limit and end with the monitoring.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { EnhancedLogger } from '../log/logging'
import { PerformanceMonitor } from './performanceMonitor'

beforeEach(() => {
  vi.useFakeTimers()
  vi.spyOn(console, 'log').mockReturnValue()
})
afterEach(() => void vi.useRealTimers())

test('a measured step that fails is noted with its reason, which still reaches the caller', async () => {
  const monitor = new PerformanceMonitor()
  const note = vi.spyOn(monitor, 'logPerformance')
  const step = vi.fn().mockRejectedValue(new Error('no tray'))
  await expect(monitor.measure('Tray', step, 'icon')).rejects.toThrow('no tray')
  expect(step).toHaveBeenCalledWith('icon')
  // The fake clock stands still during the step, hence a duration of exactly 0.
  expect(note.mock.results.at(-1)!.value).toMatchObject({
    name: 'Tray - failed',
    duration: 0,
    error: 'no tray',
  })
})

test('while it watches the memory, each sample above 200 MiB is warned of', () => {
  const use = vi.spyOn(process.memoryUsage, 'rss').mockReturnValue(201 * 1024 * 1024)
  const warn = vi.spyOn(EnhancedLogger.prototype as unknown as { write: () => void }, 'write')
  const monitor = new PerformanceMonitor()
  monitor.startMemoryMonitoring()
  // The second call must not add another interval: two of them would give four warnings in 60
  // seconds, not two.
  monitor.startMemoryMonitoring()
  vi.advanceTimersByTime(60_000)
  expect(warn).toHaveBeenCalledTimes(2)
  // Exactly 200 MiB is not above the limit, so the sample at 90 seconds stays quiet.
  use.mockReturnValue(200 * 1024 * 1024)
  vi.advanceTimersByTime(30_000)
  monitor.stopMemoryMonitoring()
  use.mockReturnValue(201 * 1024 * 1024)
  vi.advanceTimersByTime(60_000)
  expect(warn).toHaveBeenCalledTimes(2)
})
