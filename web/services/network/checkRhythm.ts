const SHORTEST = 10_000
const LONGEST = 300_000
const FACTOR = 1.5

/**
 * How often to look after the connection: ever less while it holds, more often again when it fails. The
 * first results in a row change nothing yet.
 */
export interface CheckRhythm {
  interval: number
  isStable: boolean
  successes: number
  failures: number
}

export const FIRST_RHYTHM: CheckRhythm = { interval: 30_000, isStable: true, successes: 0, failures: 0 }

export function rhythmAfter(rhythm: CheckRhythm, hasSucceeded: boolean): CheckRhythm {
  const { interval, isStable } = rhythm
  if (hasSucceeded) {
    const successes = rhythm.successes + 1
    return successes < 3
      ? { interval, isStable, successes, failures: 0 }
      : { interval: Math.min(interval * FACTOR, LONGEST), isStable: true, successes, failures: 0 }
  }
  const failures = rhythm.failures + 1
  return failures < 2
    ? { interval, isStable, successes: 0, failures }
    : { interval: Math.max(interval / FACTOR, SHORTEST), isStable: false, successes: 0, failures }
}

/** The rhythm is that of a connection. Without one, a short outage must not last until its next beat. */
export const nextCheckAfter = ({ interval }: CheckRhythm, isOnline: boolean): number =>
  isOnline ? interval : SHORTEST

/** Whether a check that nobody asked for can be left out: the last ones say enough. */
export function canSkipCheck(rhythm: CheckRhythm, sinceLastCheck: number, sinceLastSuccess: number): boolean {
  return (rhythm.isStable && sinceLastCheck < rhythm.interval) || sinceLastSuccess < SHORTEST
}
