import { currentDay } from '@common/dates'

/** Timers stand still while a device sleeps: one for the whole night would end hours late. */
const LONGEST_WAIT_MS = 60_000

/** In another time zone memos lie on other days, whatever the date. */
const dayHere = () => `${currentDay(Date.now())} ${new Date().getTimezoneOffset()}`

/**
 * Runs at every local midnight, or when the device wakes up on another day or elsewhere on earth, until the
 * answered function is called.
 */
export function everyMidnight(run: () => void): () => void {
  let timer: ReturnType<typeof setTimeout>
  let day = dayHere()
  const wait = () => {
    const now = new Date()
    // By the calendar: where the clocks change, a day has 23 or 25 hours.
    const midnight = new Date(now.getFullYear(), now.getMonth(), now.getDate() + 1)
    timer = setTimeout(look, Math.min(midnight.getTime() - now.getTime(), LONGEST_WAIT_MS))
  }
  const look = () => {
    wait()
    const today = dayHere()
    if (today === day) return
    day = today
    run()
  }
  wait()
  return () => clearTimeout(timer)
}
