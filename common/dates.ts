/**
 * Records carry each date twice: as Unix seconds, and as the text "YYYY-MM-DD HH:mm:ss" that a clock on
 * the wall shows here. These functions turn one into the other. `now` is always epoch milliseconds and
 * comes from the caller's clock.
 */
import dayjs, { type Dayjs } from 'dayjs'

/** A date text, epoch milliseconds or a date object. */
export type DateInput = string | number | Date

const pad = (part: number) => (part < 10 ? `0${part}` : `${part}`)

// By hand, because lists write thousands of these: the date library takes ten times as long.
function textOf(date: Date): string {
  const day = `${date.getFullYear()}-${pad(date.getMonth() + 1)}-${pad(date.getDate())}`
  return `${day} ${pad(date.getHours())}:${pad(date.getMinutes())}:${pad(date.getSeconds())}`
}

const secondsOf = (date: Dayjs) => date.unix()

/** Minutes by which the local time is ahead of UTC: 480 for UTC+8, -300 for UTC-5. */
export const getTzHour = (now: number) => 0 - new Date(now).getTimezoneOffset()

/** The offset as the service reads it: "8:0", "5:30", "-3:30". The sign of the hours counts for both. */
export function getTz(now: number): string {
  const offset = getTzHour(now)
  return `${Math.trunc(offset / 60)}:${Math.abs(offset % 60)}`
}

/** What a clock shows that many minutes ahead of UTC: "2026-12-26 06:05:04". */
export function wallClock(seconds: number, utcOffset: number): string {
  return new Date((seconds + utcOffset * 60) * 1000).toISOString().slice(0, 19).replace('T', ' ')
}

/**
 * Unix seconds of a wall-clock text, read at the offset of today. The service writes its texts for the
 * offset that the request named, whatever the rules say about summer time on that date.
 */
export function formatDateStringToSeconds(text: string, now: number): number {
  return Math.floor(Date.parse(`${text.trim().replace(' ', 'T')}Z`) / 1000) - getTzHour(now) * 60
}

/** The other way: a moment as the service reads it. In winter, a summer's text is an hour behind its clocks. */
export const formatSecondsForService = (seconds: number, now: number) => wallClock(seconds, getTzHour(now))

export const formatDateToLong = (date: DateInput) => secondsOf(dayjs(date))

/** The wall-clock text of Unix seconds; that of `now` when there are none. */
export function formatSecondsToDateString(seconds: number | null | undefined, now: number): string {
  return textOf(new Date(Number.isFinite(seconds) ? (seconds as number) * 1000 : now))
}

export const today = (now: number) => textOf(new Date(now))
export const todayLong = (now: number) => Math.floor(now / 1000)
export const currentDay = (now: number) => today(now).slice(0, 10)

export const formatDateStringToDateOnly = (date: DateInput) => textOf(dayjs(date).toDate()).slice(0, 10)
/** 0 for Sunday to 6 for Saturday. */
export const formatDateStringToWeek = (date: DateInput) => dayjs(date).day()
/** "0" to "23" */
export const formatDateStringToHour = (date: DateInput) => String(dayjs(date).hour())
export const getFirstDayOfMonth = (date: DateInput) => textOf(dayjs(date).startOf('month').toDate())
export const getLastDayOfMonth = (date: DateInput) => textOf(dayjs(date).endOf('month').toDate())

// A month ago is the same day of the month, or its last one: 31 March becomes 28 February.
export const yearAgoLong = (now: number) => secondsOf(dayjs(now).subtract(1, 'year'))
export const monthAgoLong = (months: number, now: number) => secondsOf(dayjs(now).subtract(months, 'month'))
export const daysAgo = (days: number, now: number) => textOf(dayjs(now).subtract(days, 'day').toDate())
export const daysAgoLong = (days: number, now: number) => secondsOf(dayjs(now).subtract(days, 'day'))
export const yearStartLong = (year: number) => secondsOf(dayjs(new Date(year, 0, 1)))
export const yearEndLong = (year: number) => yearStartLong(year + 1) - 1
