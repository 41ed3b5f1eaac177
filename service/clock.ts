/** The time by which the service dates and expires things. Tests give it one that they move. */
export interface Clock {
  /** Epoch milliseconds. */
  now(): number
  setTimeout(run: () => void, delay: number): unknown
}

export const systemClock: Clock = {
  now: () => Date.now(),
  setTimeout: (run, delay) => setTimeout(run, delay),
}

/** A clock that runs like another, and can be put forward. */
export function movableClock(base: Clock): Clock & { advance(duration: number): void } {
  let lead = 0
  return {
    now: () => base.now() + lead,
    setTimeout: (run, delay) => base.setTimeout(run, delay),
    advance: (duration) => void (lead += duration),
  }
}
