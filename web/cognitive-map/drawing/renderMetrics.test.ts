/*
 * Runs the metrics on a fake clock, with a frame every 20 ms, and compares the records they would
 * write to the console. Every test gets fresh metrics with mocked layers, and ends a drag or a
 * benchmark to obtain its record.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { buildMapModel } from '../mapModel'
import { createRenderMetrics } from './renderMetrics'

let records: Record<string, unknown>[]
// The fake timers have to come first: clearTimeout is handed over as a value, and the real one
// could not cancel a fake frame.
beforeEach(() => {
  vi.useFakeTimers()
  vi.stubGlobal('requestAnimationFrame', (run: () => void) => setTimeout(run, 20))
  vi.stubGlobal('cancelAnimationFrame', clearTimeout)
  records = []
  vi.spyOn(console, 'info').mockImplementation((_, record: (typeof records)[0]) => void records.push(record))
})
afterEach(() => {
  vi.unstubAllGlobals()
  vi.useRealTimers()
  vi.restoreAllMocks()
})

function start() {
  const [life, layers] = [new AbortController(), { drawGround: vi.fn(), drawMarks: vi.fn() }]
  return { life, layers, metrics: createRenderMetrics(buildMapModel({}), layers, life.signal) }
}

test('each drag is logged by itself, also when the map closes in the middle, and its probe ends with it', () => {
  const { life, metrics } = start()
  metrics.beginDragPerfSampling()
  metrics.collectStaticRenderPerf(4)
  metrics.collectDragPerfFrame(performance.now(), 'pan')
  metrics.flushDragPerfSampling('dragEnd')
  // The second begin must not start a second probe: 60 ms then hold three frames, 20 ms apart,
  // hence 50 a second.
  metrics.beginDragPerfSampling()
  metrics.beginDragPerfSampling()
  vi.advanceTimersByTime(60)
  life.abort()
  expect(records).toMatchObject([
    { drawMs: 4 },
    { reason: 'dragEnd', frames: 1, inputDrivenFrames: 1, approxFps: 0, dragStaticRenderCount: 1 },
    { reason: 'destroy', frames: 3, probeApproxFps: 50, dragStaticRenderCount: 0, totalStaticRenderCount: 1 },
  ])
  expect(vi.getTimerCount()).toBe(0)
})

test('one benchmark runs at a time, for half a second at least, on the layer asked for', () => {
  const { layers, metrics } = start()
  metrics.runRenderBenchmark(100, 'static-only')
  metrics.runRenderBenchmark(100)
  vi.runAllTimers()
  // The 100 ms asked for become 500. Frames at 20 to 480 ms draw, which makes 24, and the one at
  // 500 writes the record.
  expect(records).toMatchObject([{ mode: 'static-only', durationMs: 500, frames: 24 }])
  expect(layers.drawMarks).not.toHaveBeenCalled()
})
