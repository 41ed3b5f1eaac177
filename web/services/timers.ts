import type { Clock, TimerHandle } from './environment'

export const wait = (clock: Clock, duration: number): Promise<void> =>
  new Promise((resolve) => clock.setTimeout(resolve, duration))

/** Settles when the promise has ended, well or badly, or when the time is up. */
export function endOrTimeout(clock: Clock, promise: Promise<unknown>, longest: number): Promise<void> {
  return new Promise((resolve) => {
    const timer = clock.setTimeout(resolve, longest)
    const end = () => {
      clock.clearTimeout(timer)
      resolve()
    }
    promise.then(end, end)
  })
}

/** Runs again and again until the function that it answers is called. */
export function repeat(clock: Clock, interval: number, run: () => void): () => void {
  const next = () =>
    clock.setTimeout(() => {
      timer = next()
      run()
    }, interval)
  let timer = next()
  return () => clock.clearTimeout(timer)
}

type Timers = Pick<Clock, 'setTimeout' | 'clearTimeout'>

const pageTimers: Timers = {
  setTimeout: (run, delay) => setTimeout(run, delay),
  clearTimeout: (timer) => clearTimeout(timer as number),
}

export interface Delayed<Values extends unknown[]> {
  (...values: Values): void
  /** Drops the call that waits. */
  cancel(): void
}

/** Runs once a burst of calls has ended, with the values of the last one. */
export const debounce = <Values extends unknown[]>(
  run: (...values: Values) => void,
  delay: number,
  timers = pageTimers,
): Delayed<Values> => runLater(run, delay, timers, true)

/** Runs a while after the first of several calls, with its values; the others are dropped. */
export const throttle = <Values extends unknown[]>(
  run: (...values: Values) => void,
  delay: number,
  timers = pageTimers,
): Delayed<Values> => runLater(run, delay, timers, false)

function runLater<Values extends unknown[]>(
  run: (...values: Values) => void,
  delay: number,
  timers: Timers,
  lastCallCounts: boolean,
): Delayed<Values> {
  let timer: TimerHandle | null = null
  const cancel = () => {
    if (timer !== null) timers.clearTimeout(timer)
    timer = null
  }
  const delayed = (...values: Values) => {
    if (lastCallCounts) cancel()
    timer ??= timers.setTimeout(() => {
      timer = null
      run(...values)
    }, delay)
  }
  return Object.assign(delayed, { cancel })
}

/**
 * For readings that follow changes. All that are asked for while one is on its way become a single one after it:
 * otherwise a busy database has hundreds waiting, and answers them in one long task.
 */
export function oneAtATime(read: () => Promise<unknown>): () => Promise<void> {
  let isRunning = false
  let isWanted = false
  return async () => {
    isWanted = true
    if (isRunning) return
    isRunning = true
    try {
      while (isWanted) {
        isWanted = false
        try {
          await read()
        } catch (error) {
          // The next one may bring all that this one should have.
          if (!isWanted) throw error
        }
      }
    } finally {
      isRunning = false
    }
  }
}

/**
 * Keeps late answers from replacing newer ones:
 *
 *     const isNewest = beginNewest()
 *     const found = await search(words)
 *     if (isNewest()) rows.value = found
 */
export function newestWins(): () => () => boolean {
  let newest = 0
  return () => {
    const own = ++newest
    return () => own === newest
  }
}

/**
 * The same for what is read again and again: an answer counts unless a newer one is there already. Otherwise
 * readings that begin more often than they end would never show anything.
 */
export function newerWins(): () => () => boolean {
  let begun = 0
  let shown = 0
  return () => {
    const own = ++begun
    return () => {
      if (own < shown) return false
      shown = own
      return true
    }
  }
}

/** The page has had time to show itself by then, however busy it is. */
const LONGEST_WAIT_FOR_REST_MS = 5000

/** Runs when the page has nothing more urgent to do. */
export function whenIdle(run: () => void): void {
  if ('requestIdleCallback' in window) window.requestIdleCallback(run, { timeout: LONGEST_WAIT_FOR_REST_MS })
  else setTimeout(run, 100)
}
