import { clamp } from '@common/numbers'
import type { ClientEnvironment } from '../environment'
import { SESSION_KEYS, type AuthStorage } from './authStorage'

const SHORTEST = 1000
const LONGEST = 600_000
/** Spreads the windows' next attempts. */
const JITTER = 500

interface BackoffRecord {
  until: number
  at: number
}

/** After a failed renewal no window asks again for a while. */
export function createBackoff({ clock, random }: ClientEnvironment, stored: AuthStorage) {
  return {
    begin(duration = 5000): void {
      const now = clock.now()
      const length = clamp(duration, SHORTEST, LONGEST) + Math.floor(random.number() * JITTER)
      stored.writeJson(SESSION_KEYS.backoff, { until: now + length, at: now })
    },
    /** Milliseconds left, 0 when nothing holds us back. */
    left(): number {
      const left = (stored.readJson<BackoffRecord>(SESSION_KEYS.backoff)?.until ?? 0) - clock.now()
      // More than there can be means that the clock was set back since.
      return left > 0 && left <= LONGEST + JITTER ? left : 0
    },
  }
}
