import type { Clock, TimerHandle } from '../environment'

interface Timer {
  due: number
  run: () => void
}

/** How often the event loop must turn with nothing to do before everything counts as waiting for time. */
const QUIET_TURNS = 3

/** The in-memory database, above all, does each of its steps in a turn of its own. */
const hasWork = () => process.getActiveResourcesInfo().includes('Immediate')

const turn = () => new Promise<void>((resolve) => setImmediate(resolve))

/**
 * Time that passes only when the test says so. It jumps from timer to timer, and lets all real work (the
 * database, requests to a real service) end before each jump.
 */
export class SimulatedClock implements Clock {
  private readonly timers = new Map<number, Timer>()
  private lastTimer = 0
  private requestsUnderWay = 0

  constructor(private time = Date.parse('2026-03-10T09:00:00Z')) {}

  now(): number {
    return this.time
  }

  setTimeout(run: () => void, delay: number): TimerHandle {
    this.timers.set(++this.lastTimer, { due: this.time + Math.max(delay, 0), run })
    return this.lastTimer
  }

  clearTimeout(timer: TimerHandle): void {
    this.timers.delete(timer as number)
  }

  /** The same time on a device whose clock is wrong. */
  shiftedBy(offset: number): Clock {
    return {
      now: () => this.now() + offset,
      setTimeout: (run, delay) => this.setTimeout(run, delay),
      clearTimeout: (timer) => this.clearTimeout(timer),
    }
  }

  async advance(duration: number): Promise<void> {
    const end = this.time + duration
    await this.quiet()
    for (let next = this.nextTimer(); next && next.due <= end; next = this.nextTimer()) {
      this.fire(next)
      await this.quiet()
    }
    this.time = end
  }

  /** Lets time pass while the device sleeps: what should have run meanwhile runs late. */
  jump(duration: number): void {
    this.time += duration
  }

  /** Lets time pass until the promise settles. */
  async until<Result>(promise: Promise<Result>, longest = 3_600_000): Promise<Result> {
    const end = this.time + longest
    let isSettled = false
    const settle = () => (isSettled = true)
    promise.then(settle, settle)
    for (;;) {
      await this.quiet()
      if (isSettled) return promise
      const next = this.nextTimer()
      if (!next || next.due > end) throw new Error('Time alone does not settle this promise')
      this.fire(next)
    }
  }

  /**
   * A fetch to a real service. Time stands still until each answer is here whole, so that no time-out of
   * the client fires only because the test's time runs faster.
   */
  holdingFor(fetch: typeof globalThis.fetch): typeof globalThis.fetch {
    return async (...request) => {
      this.requestsUnderWay++
      try {
        const response = await fetch(...request)
        if (!response.body || response.headers.get('content-type')?.includes('event-stream')) return response
        return new Response(await response.arrayBuffer(), response)
      } finally {
        this.requestsUnderWay--
      }
    }
  }

  private async quiet(): Promise<void> {
    for (let quietTurns = 0; quietTurns < QUIET_TURNS; quietTurns++) {
      await turn()
      if (this.requestsUnderWay > 0 || hasWork()) quietTurns = 0
    }
  }

  private nextTimer(): (Timer & { id: number }) | null {
    let next: (Timer & { id: number }) | null = null
    for (const [id, timer] of this.timers) if (!next || timer.due < next.due) next = { id, ...timer }
    return next
  }

  private fire({ id, due, run }: Timer & { id: number }): void {
    this.timers.delete(id)
    this.time = Math.max(this.time, due)
    run()
  }
}
