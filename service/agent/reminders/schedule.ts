import { Cron } from 'croner'
import { wallClock } from '@common/dates'
import { DAY_MS, HOUR_MS } from '@common/durations'
import { twoDigits } from '@common/numbers'
import type { ZoneClock } from '../../time'
import { isoTime } from '../agentState'
import type { WishedSchedule } from '../rules/reminderWish'
import { fromMonday, type WishedDay } from '../rules/timeWords'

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
    const distance = fromMonday(day.weekday) - fromMonday(today.getUTCDay())
    return day.week === undefined ? inDays(distance, distance + 7) : inDays(distance + day.week * 7)
  }
  const [thisYear, thisMonth] = [today.getUTCFullYear(), today.getUTCMonth()]
  if ('inMonths' in day) {
    const lastDay = new Date(Date.UTC(thisYear, thisMonth + day.inMonths + 1, 0))
    lastDay.setUTCDate(Math.min(today.getUTCDate(), lastDay.getUTCDate()))
    return [lastDay]
  }
  const year = day.yearsAhead === undefined ? day.year : thisYear + day.yearsAhead
  const years = year ? [year] : [thisYear, thisYear + 1]
  // The 31st is in every other month, so the one after next is asked too.
  const monthsAhead = day.monthsAhead === undefined ? [0, 1, 2] : [day.monthsAhead]
  const months = day.month
    ? years.map((year) => [year, day.month! - 1] as const)
    : monthsAhead.map((count) => [thisYear, thisMonth + count] as const)
  return months
    .map(([year, month]) => new Date(Date.UTC(year, month, day.day)))
    .filter((date) => date.getUTCDate() === day.day)
}

/** Null for a time that has passed. */
export function scheduleOf(wish: WishedSchedule, now: number, clock: ZoneClock): Schedule | null {
  if (wish.kind === 'repeating') return { schedule_type: 'cron', schedule_expr: wish.expression }
  if (wish.kind === 'after') return { schedule_type: 'once', schedule_expr: isoTime(now + wish.minutes * 60) }
  const { hour, minute } = wish.time
  const hours = wish.eitherHalf && hour < 12 ? [hour, hour + 12] : [hour]
  // "At three", said in the evening, is hardly meant for the coming night.
  const day = wish.day ?? (wish.eitherHalf && (hour < 6 || hour === 12) ? { inDays: 0 } : undefined)
  const moment = datesOf(day, new Date(clock.textOf(now).slice(0, 10)))
    .flatMap((date) => hours.map((candidate) => new Date(date.getTime() + candidate * HOUR_MS)))
    .map(
      (date) =>
        clock.momentOf(`${wallClock(date.getTime() / 1000, 0).slice(0, 14)}${twoDigits(minute)}`) ?? 0,
    )
    .find((candidate) => candidate > now)
  if (!moment) return null
  if (wish.eitherHalf === 'unsure' && Number(clock.textOf(moment).slice(11, 13)) >= 12) return null
  const weekday = new Date(clock.textOf(moment).slice(0, 10)).getUTCDay()
  return (day?.onWeekday ?? weekday) === weekday
    ? { schedule_type: 'once', schedule_expr: isoTime(moment) }
    : null
}
