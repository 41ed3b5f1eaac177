import { wallClock } from '@common/dates'
import { DAY_SECONDS } from '@common/durations'

/** Minutes east of UTC of an offset such as "8:0", "5:30" or "-3:30", or null for another text. */
export function offsetOfTz(tz: string): number | null {
  const [, sign, hours, minutes] = /^(-?)(\d{1,2}):(\d{1,2})$/.exec(tz) ?? []
  if (hours === undefined) return null
  const offset = Number(hours) * 60 + Number(minutes)
  return sign ? -offset : offset
}

/** The moment at which a wall clock showed this text, in Unix seconds, or null for another text. */
export function momentOf(text: string, utcOffset: number): number | null {
  if (!/^\d{4}-\d\d-\d\d( \d\d:\d\d(:\d\d)?)?$/.test(text)) return null
  const moment = Date.parse(text.length === 10 ? `${text}T00:00:00Z` : `${text.replace(' ', 'T')}Z`)
  return Number.isNaN(moment) ? null : moment / 1000 - utcOffset * 60
}

/** The clocks of one time zone, with its summer times. Moments are Unix seconds. */
export interface ZoneClock {
  /** What its clocks showed: "2025-03-09 03:30:00". */
  textOf(moment: number): string
  /** The other way. Of an hour that came twice it is the first; one that was skipped counts as the next. */
  momentOf(text: string): number | null
}

/** Make one for a whole loop: it asks the system once a day, which is a hundred times faster than once a memo. */
export function zoneClock(timeZone: string): ZoneClock {
  const format = new Intl.DateTimeFormat('en', { timeZone, timeZoneName: 'longOffset' })
  const exactOffset = (moment: number) =>
    offsetOfTz(/GMT\+?(-?\d+:\d+)/.exec(format.format(moment * 1000))?.[1] ?? '') ?? 0

  const offsets = new Map<number, number>()
  function offsetAtStartOf(day: number): number {
    if (!offsets.has(day)) offsets.set(day, exactOffset(day * DAY_SECONDS))
    return offsets.get(day)!
  }
  function offsetAt(moment: number): number {
    const day = Math.floor(moment / DAY_SECONDS)
    const offset = offsetAtStartOf(day)
    return offset === offsetAtStartOf(day + 1) ? offset : exactOffset(moment)
  }

  return {
    textOf: (moment) => wallClock(moment, offsetAt(moment)),
    momentOf(text) {
      const inUtc = momentOf(text, 0)
      if (inUtc === null) return null
      const [before, after] = [offsetAt(inUtc - DAY_SECONDS), offsetAt(inUtc + DAY_SECONDS)]
      const offset = [before, after].find((guess) => offsetAt(inUtc - guess * 60) === guess) ?? before
      return inUtc - offset * 60
    },
  }
}
