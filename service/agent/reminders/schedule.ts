import { Cron } from 'croner'
import { DAY_MS } from '@common/durations'
import { twoDigits } from '@common/numbers'
import type { ZoneClock } from '../../time'
import { isoTime } from '../agentState'
import type { WishedDay, WishedSchedule } from '../rules/reminderWish'

/** Five cron fields, read on the user's clock, or the one moment as "2031-03-04T08:15:00Z". */
export interface Schedule {
  schedule_type: 'cron' | 'once'
  schedule_expr: string
}

/** When it fires next after a moment. Null when never again, and for a schedule that can't be read. */
export function nextRun(
  { schedule_type, schedule_expr }: Schedule,
  after: number,
  timezone: string,
): number | null {
  if (schedule_type === 'once') {
    const moment = Date.parse(schedule_expr) / 1000
    return moment > after ? moment : null
  }
  // The library also reads seconds and dates, which no client writes or shows.
  if (schedule_expr.trim().split(/\s+/).length !== 5 || schedule_expr.includes(':')) return null
  try {
    const next = new Cron(schedule_expr, { timezone }).nextRun(new Date(after * 1000))
    return next && next.getTime() / 1000
  } catch {
    return null
  }
}

/** The dates that a wish may mean, the nearest first. Dates here are days of the calendar, kept as UTC. */
function datesOf(day: WishedDay | undefined, today: Date): Date[] {
  const inDays = (...counts: number[]) => counts.map((count) => new Date(today.getTime() + count * DAY_MS))
  if (!day) return inDays(0, 1)
  if ('inDays' in day) return inDays(day.inDays)
  if ('weekday' in day) {
    const fromMonday = (weekday: number) => (weekday + 6) % 7
    const distance = fromMonday(day.weekday) - fromMonday(today.getUTCDay())
    return day.nextWeek ? inDays(distance + 7) : inDays(distance, distance + 7)
  }
  const years = day.year ? [day.year] : [today.getUTCFullYear(), today.getUTCFullYear() + 1]
  return years
    .map((year) => new Date(Date.UTC(year, day.month - 1, day.day)))
    .filter((date) => date.getUTCMonth() === day.month - 1)
}

/** Null for a time that has passed. */
export function scheduleOf(wish: WishedSchedule, now: number, clock: ZoneClock): Schedule | null {
  if (wish.kind === 'repeating') return { schedule_type: 'cron', schedule_expr: wish.expression }
  if (wish.kind === 'after') return { schedule_type: 'once', schedule_expr: isoTime(now + wish.minutes * 60) }
  const time = [wish.time.hour, wish.time.minute].map(twoDigits).join(':')
  const moment = datesOf(wish.day, new Date(clock.textOf(now).slice(0, 10)))
    .map((date) => clock.momentOf(`${date.toISOString().slice(0, 10)} ${time}`) ?? 0)
    .find((candidate) => candidate > now)
  return moment ? { schedule_type: 'once', schedule_expr: isoTime(moment) } : null
}
