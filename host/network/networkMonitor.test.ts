import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { NetworkMonitor, type NetworkMonitorOptions } from './networkMonitor'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

function monitor(options: Partial<NetworkMonitorOptions> = {}) {
  const network = { isUp: true, probes: 0 }
  const verdicts: boolean[] = []
  const watched = new NetworkMonitor({
    checkUrls: ['http://service'],
    isReachable: async () => {
      network.probes++
      if (!network.isUp) throw new Error('no route')
      return true
    },
    tell: (isOnline) => verdicts.push(isOnline),
    ...options,
  })
  return { network, verdicts, watched }
}

test('each change is told once, an outage only after three attempts', async () => {
  const { network, verdicts, watched } = monitor()
  watched.start()
  await vi.advanceTimersByTimeAsync(60_000)
  expect(verdicts).toEqual([true])

  network.isUp = false
  network.probes = 0
  await vi.advanceTimersByTimeAsync(45_000 + 5_900)
  expect(verdicts).toEqual([true])
  await vi.advanceTimersByTimeAsync(200)
  expect([verdicts, network.probes]).toEqual([[true, false], 3])
})

test('a calm network is checked ever less often, up to five minutes', async () => {
  const { watched } = monitor()
  watched.start()
  const intervals = new Set<unknown>()
  for (let second = 0; second < 1200; second++) {
    await vi.advanceTimersByTimeAsync(1000)
    intervals.add(watched.getMonitorStatus().currentInterval)
  }
  expect([...intervals]).toEqual([30_000, 45_000, 67_500, 101_250, 151_875, 227_812.5, 300_000])
})

test('a monitor can keep its interval, and count nothing', async () => {
  const { watched } = monitor({ enableSmartDetection: false, enableMetrics: false })
  watched.start()
  await vi.advanceTimersByTimeAsync(600_000)
  expect(watched.getMonitorStatus()).toMatchObject({ isOnline: true, currentInterval: 30_000, metrics: null })
})

test('one loop runs, however often the window hides and shows', async () => {
  const { network, watched } = monitor()
  for (let turn = 0; turn < 5; turn++) {
    watched.start()
    watched.start()
    watched.stop()
  }
  await vi.advanceTimersByTimeAsync(100_000)
  expect(network.probes).toBe(5)
  watched.start()
  await vi.advanceTimersByTimeAsync(1000)
  expect(network.probes).toBe(6)
})

test('checks that fail, in place of finding nobody, come sooner and tell an outage', async () => {
  const { verdicts, watched } = monitor()
  vi.spyOn(watched as unknown as { probe: () => Promise<boolean> }, 'probe').mockRejectedValue(
    new Error('broken'),
  )
  watched.start()
  await vi.advanceTimersByTimeAsync(30_000)
  expect([verdicts, watched.getMonitorStatus()]).toEqual([
    [false],
    expect.objectContaining({ isStable: false, currentInterval: 20_000, consecutiveFailures: 2 }),
  ])
  await vi.advanceTimersByTimeAsync(120_000)
  expect(watched.getMonitorStatus().currentInterval).toBe(10_000)
})

test('a check can be forced between two, and its counts begin anew', async () => {
  const { network, verdicts, watched } = monitor()
  watched.start()
  await vi.advanceTimersByTimeAsync(1000)
  network.isUp = false
  watched.updateOptions({ maxRetries: 0 })
  await watched.forceCheck()
  expect([verdicts, watched.getLastStatus()]).toEqual([[true, false], false])
  watched.resetMetrics()
  expect(watched.getMonitorStatus().metrics).toMatchObject({ totalChecks: 0, responseTimes: [] })
})
