/** How fast the view without WebGL draws, for the log: its first frame, every drag, and a benchmark on request. */
import type { CognitiveMapModel } from '../mapModel'

const log = (name: string, record: object) => console.info(`[CognitiveMap][perf][${name}]`, record)
const rounded = (value: number) => Math.round(value * 100) / 100
const mean = (times: number[]) => rounded(times.reduce((sum, time) => sum + time, 0) / (times.length || 1))
const most = (times: number[]) => rounded(times.reduce((a, b) => Math.max(a, b), 0))
const rate = (ms: number) => (ms ? Math.round(10_000 / ms) / 10 : 0)

export function createRenderMetrics(
  { pts, contours, peaks }: CognitiveMapModel,
  draw: () => void,
  signal: AbortSignal,
) {
  const initStartAt = performance.now()
  let renders = 0
  let drag: { at: number; cost: number }[] | null = null
  let isBenchmarking = false

  function runRenderBenchmark(durationMs?: number) {
    const [start, costs] = [performance.now(), [] as number[]]
    function step() {
      if (signal.aborted) return
      const now = performance.now()
      isBenchmarking = now - start < Math.max(500, Number(durationMs) || 3000)
      if (!isBenchmarking)
        return log('render_benchmark', {
          durationMs: rounded(now - start),
          frames: costs.length,
          achievedFps: rate((now - start) / costs.length),
          avgFrameCostMs: mean(costs),
          maxFrameCostMs: most(costs),
          estimatedMaxFpsByFrameCost: rate(mean(costs)),
        })
      draw()
      costs.push(performance.now() - now)
      requestAnimationFrame(step)
    }
    if (!isBenchmarking) step()
    return { running: true, durationMs, mode: 'full' }
  }

  function flushDragPerfSampling(reason: 'dragEnd' | 'destroy') {
    const frames = drag
    drag = null
    if (!frames) return
    const costs = frames.map(({ cost }) => cost)
    const gaps = frames.slice(1).map(({ at }, before) => at - frames[before]!.at)
    const over = (ms: number) => gaps.filter((gap) => gap > ms).length
    log('drag_render', {
      reason,
      frames: frames.length,
      avgDrawMs: mean(costs),
      maxDrawMs: most(costs),
      avgFrameIntervalMs: mean(gaps),
      maxFrameIntervalMs: most(gaps),
      approxFps: rate(mean(gaps)),
      longFramesOver33: over(33.3),
      longFramesOver50: over(50),
      longFramesOver100: over(100),
      totalStaticRenderCount: renders,
    })
  }

  Object.assign(window, { __kovraCognitiveMapRenderBenchmark: runRenderBenchmark })
  signal.addEventListener('abort', () => {
    flushDragPerfSampling('destroy')
    Reflect.deleteProperty(window, '__kovraCognitiveMapRenderBenchmark')
  })
  return {
    beginDragPerfSampling: () => void (drag ??= []),
    flushDragPerfSampling,
    collectFrame(at: number) {
      const cost = performance.now() - at
      drag?.push({ at, cost })
      if (renders++ === 0)
        log('first_static_render', {
          elapsedMs: rounded(at + cost - initStartAt),
          drawMs: rounded(cost),
          points: pts.length,
          contours: contours.length,
          peaks: peaks.length,
        })
    },
  }
}
