import { getCurrentScope, onScopeDispose } from 'vue'

export interface PollerOptions<Answer> {
  /** From one answer to the next request. */
  intervalMs: number | (() => number)
  ask: () => Promise<Answer>
  /** Gets no answer that arrives after `stop()` or after another `start()`. It may call `stop()` itself. */
  take: (answer: Answer) => void
}

export interface Poller {
  /** Asks at once, or after one interval. What an earlier start still waits for is dropped. */
  start(options?: { waitsFirst?: boolean }): void
  stop(): void
  readonly isRunning: boolean
}

/**
 * Asks again and again, with one request on its way at a time, so that answers can't overtake each other. A
 * request that throws is followed by the next. Made in a component, it stops with it.
 */
export function createPoller<Answer>({ intervalMs, ask, take }: PollerOptions<Answer>): Poller {
  let run: object | null = null
  let timer: ReturnType<typeof setTimeout> | undefined

  function askLater(own: object) {
    timer = setTimeout(() => void askNow(own), typeof intervalMs === 'number' ? intervalMs : intervalMs())
  }

  async function askNow(own: object) {
    try {
      const answer = await ask()
      if (run === own) take(answer)
    } catch (error) {
      console.warn('A poll failed', error)
    }
    if (run === own) askLater(own)
  }

  function stop() {
    run = null
    clearTimeout(timer)
  }

  if (getCurrentScope()) onScopeDispose(stop)
  return {
    start({ waitsFirst = false } = {}) {
      stop()
      run = {}
      if (waitsFirst) askLater(run)
      else void askNow(run)
    },
    stop,
    get isRunning() {
      return run !== null
    },
  }
}
