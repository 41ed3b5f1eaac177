/**
 * How fast the view without WebGL draws, for the log: its first frame, every drag, and a benchmark on request.
 * In the records the ground is the "static" layer, and the marks are the dynamic one.
 */
import type { CognitiveMapModel } from '../mapModel'

export type RendererMode = 'webgl' | 'canvas'
export type RedrawReason = 'pan' | 'probe' | 'manual'

const log = (name: string, record: object) => console.info(`[CognitiveMap][perf][${name}]`, record)
const rounded = (value: number) => Math.round(value * 100) / 100
/**
 * Frames a second, to one decimal, from the milliseconds of one frame: 20 gives 50. No duration
 * gives 0 instead of Infinity.
 */
const rate = (ms: number) => (ms ? Math.round(10_000 / ms) / 10 : 0)

/** Count, average and maximum of some durations. */
class Tally {
  count = 0
  #total = 0
  #most = 0
  add(ms: number) {
    this.count++
    this.#total += ms
    this.#most = Math.max(this.#most, ms)
  }
  get average() {
    // Without any durations the average is 0, not NaN.
    return rounded(this.#total / (this.count || 1))
  }
  get most() {
    return rounded(this.#most)
  }
}

/**
 * The slice shifts the index by one, so it points at the time before: 0, 20, 50 gives 20 and 30. A
 * single time has no gaps.
 */
const gapsOf = (times: number[]) => times.slice(1).map((time, before) => time - times[before]!)
function tallyOf(durations: number[]) {
  const tally = new Tally()
  for (const ms of durations) tally.add(ms)
  return tally
}

export function createRenderMetrics(
  { pts, contours, peaks }: CognitiveMapModel,
  layers: { drawGround(): void; drawMarks(): unknown },
  signal: AbortSignal,
) {
  const initStartAt = performance.now()
  // Handed out as a live object. Its values are copied into a record when that is written, so
  // later changes show up in later records.
  const modes = {
    mobilePerfMode: 'balanced',
    rendererMode: 'canvas' as RendererMode,
    activeRendererMode: 'canvas' as RendererMode,
  }
  const staticRenders = new Tally()
  const staticSchedules = { calls: 0, skipped: 0 }
  // Null between drags, which is how the collectors know whether a sample belongs to one.
  let drag: { frames: { at: number; cost: number; reason: RedrawReason }[]; renders: Tally } | null = null
  let probeFrame = 0
  let renderBenchmarkRunning = false

  function collectStaticRenderPerf(drawMs: number) {
    staticRenders.add(drawMs)
    drag?.renders.add(drawMs)
    // Every render is counted, but only the first one is logged.
    if (staticRenders.count > 1) return
    log('first_static_render', {
      elapsedMs: rounded(performance.now() - initStartAt),
      drawMs: rounded(drawMs),
      staticScheduleCallsBeforeFirst: staticSchedules.calls,
      staticScheduleSkippedPendingBeforeFirst: staticSchedules.skipped,
      points: pts.length,
      contours: contours.length,
      peaks: peaks.length,
    })
  }

  /** To be called when the marks, whose drawing began `at`, are done. */
  function collectDragPerfFrame(at: number, reason: RedrawReason) {
    // The cost ends at this call, so whatever runs between the drawing and the call is measured
    // too. Outside a drag the sample is dropped.
    drag?.frames.push({ at, cost: performance.now() - at, reason })
  }

  /** Draws in every frame of a drag, so that the record tells a slow page from a slow hand. */
  function startDragRenderPerfProbe() {
    // Books itself again after each frame, and probeFrame holds the latest request, so cancelling
    // that one ends the chain.
    probeFrame = requestAnimationFrame(() => {
      const at = performance.now()
      layers.drawMarks()
      collectDragPerfFrame(at, 'probe')
      startDragRenderPerfProbe()
    })
  }

  function beginDragPerfSampling() {
    // May be called repeatedly during a drag. A second probe would overwrite probeFrame, and the
    // first could no longer be cancelled.
    if (drag) return
    drag = { frames: [], renders: new Tally() }
    startDragRenderPerfProbe()
  }

  function flushDragPerfSampling(reason: 'dragEnd' | 'destroy') {
    // Makes the call on abort harmless when no drag is open: a drag that has ended is not logged
    // twice.
    if (!drag) return
    const { frames, renders } = drag
    drag = null
    cancelAnimationFrame(probeFrame)
    // Frames marked "manual" count in the total, but neither as probes nor as driven by input.
    const probes = frames.filter((frame) => frame.reason === 'probe')
    const costs = tallyOf(frames.map(({ cost }) => cost))
    // These gaps run between neighbouring samples whatever their reason, so a pan and a probe in
    // the same frame lie close together. The probe intervals compare probes only and tell the pace
    // of the page itself.
    const gaps = gapsOf(frames.map(({ at }) => at))
    const [intervals, probeIntervals] = [tallyOf(gaps), tallyOf(gapsOf(probes.map(({ at }) => at)))]
    // The thresholds overlap: a gap of 120 ms counts as over 33, over 50 and over 100.
    const over = (ms: number) => gaps.filter((gap) => gap > ms).length
    log('drag_render', {
      reason,
      ...modes,
      frames: frames.length,
      inputDrivenFrames: frames.filter((frame) => frame.reason === 'pan').length,
      probeDrivenFrames: probes.length,
      avgDrawMs: costs.average,
      maxDrawMs: costs.most,
      avgFrameIntervalMs: intervals.average,
      maxFrameIntervalMs: intervals.most,
      approxFps: rate(intervals.average),
      probeAvgFrameIntervalMs: probeIntervals.average,
      probeMaxFrameIntervalMs: probeIntervals.most,
      probeApproxFps: rate(probeIntervals.average),
      longFramesOver33: over(33.3),
      longFramesOver50: over(50),
      longFramesOver100: over(100),
      dragStaticRenderCount: renders.count,
      dragStaticAvgDrawMs: renders.average,
      dragStaticMaxDrawMs: renders.most,
      // The ground is never hidden.
      dragStaticHiddenMs: 0,
      dragStaticHiddenSwitchCount: 0,
      totalStaticRenderCount: staticRenders.count,
      totalStaticAvgDrawMs: staticRenders.average,
      totalStaticMaxDrawMs: staticRenders.most,
      totalStaticScheduleCalls: staticSchedules.calls,
      totalStaticScheduleSkippedPending: staticSchedules.skipped,
    })
  }

  /** The mode "static-only" draws only the ground, "graph-only" only the marks, and any other both. */
  function runRenderBenchmark(duration?: unknown, wanted?: unknown) {
    if (renderBenchmarkRunning) return
    renderBenchmarkRunning = true
    const mode = wanted === 'static-only' || wanted === 'graph-only' ? wanted : 'full'
    const [start, costs] = [performance.now(), new Tally()]
    requestAnimationFrame(function step() {
      // When the map is closed, the benchmark stops without a record.
      if (signal.aborted) return
      const now = performance.now()
      // A duration that is missing, zero or no number becomes 3000 ms, and a shorter one than 500
      // is raised to 500. The same line frees the way for the next benchmark once the time is up.
      renderBenchmarkRunning = now - start < Math.max(500, Number(duration) || 3000)
      // The achieved rate counts the waiting between frames: 24 frames in 500 ms give 48. The
      // estimated one uses the drawing cost alone, as if frames followed each other without a
      // pause.
      if (!renderBenchmarkRunning)
        return log('render_benchmark', {
          mode,
          durationMs: rounded(now - start),
          frames: costs.count,
          achievedFps: rate((now - start) / costs.count),
          avgFrameCostMs: costs.average,
          maxFrameCostMs: costs.most,
          estimatedMaxFpsByFrameCost: rate(costs.average),
          ...modes,
          renderPixelRatioCap: Infinity,
          pixelRatio: 'auto',
        })
      if (mode !== 'graph-only') layers.drawGround()
      if (mode !== 'static-only') layers.drawMarks()
      // Measures the time spent in the drawing calls, not what the browser does with them
      // afterwards.
      costs.add(performance.now() - now)
      requestAnimationFrame(step)
    })
  }

  // Closing the map in the middle of a drag still yields its record, and stops the probe.
  signal.addEventListener('abort', () => flushDragPerfSampling('destroy'))
  return {
    modes,
    // A call counts as skipped when a redraw of the ground was already waiting, as it then adds no
    // work.
    countStaticSchedule(isPending: boolean) {
      staticSchedules.calls++
      if (isPending) staticSchedules.skipped++
    },
    collectStaticRenderPerf,
    collectDragPerfFrame,
    beginDragPerfSampling,
    flushDragPerfSampling,
    runRenderBenchmark,
  }
}

export type RenderMetrics = ReturnType<typeof createRenderMetrics>
