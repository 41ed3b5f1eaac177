/** Dates as other programs and people write them. Page and service read them alike, each in the user's zone. */
import { today } from '../dates'
import { twoDigits } from '../numbers'

const withTimes = (day: string) => [`${day} HH:mm:ss`, `${day} HH:mm`, day]

/** Tried in this order. "A" takes "am" and "pm" in any case. */
const IMPORT_DATE_PATTERNS = [
  'YYYY-MM-DD hh:mm:ss A',
  'YYYY-MM-DD hh:mm A',
  ...['YYYY-MM-DD', 'YYYY年M月D日'].flatMap(withTimes),
  'YYYYMMDD HHmmss',
  'YYYYMMDD HHmm',
  'YYYYMMDD',
]

const TOKENS: Record<string, string> = {
  YYYY: '(?<year>\\d{4})',
  MM: '(?<month>\\d\\d)',
  M: '(?<month>\\d\\d?)',
  DD: '(?<day>\\d\\d)',
  D: '(?<day>\\d\\d?)',
  HH: '(?<hour>\\d\\d)',
  hh: '(?<hour>0[1-9]|1[0-2])',
  mm: '(?<minute>\\d\\d)',
  ss: '(?<second>\\d\\d)',
  A: '(?<half>[ap])m',
}

const LOOSE_TIME =
  '(?:[T, ]+(?<hour>\\d\\d?):(?<minute>\\d\\d?)(?::(?<second>\\d\\d?)(?:\\.\\d+)?)?(?: ?(?<half>[ap])m)?)?'

const FORMS = [
  ...IMPORT_DATE_PATTERNS.map((pattern) =>
    pattern.replace(/YYYY|MM?|DD?|HH|hh|mm|ss|A/g, (token) => TOKENS[token]!),
  ),
  // What a spreadsheet makes of them: "2024/1/5 9:05".
  `${TOKENS.YYYY}[-/.年]${TOKENS.M}[-/.月]${TOKENS.D}日?${LOOSE_TIME}`,
].map((form) => new RegExp(`^${form}$`, 'i'))

const YEAR_LAST = /^(\d\d?)([-/.])(\d\d?)\2(\d{4})(?!\d)/

/** Whether 03/02/2024 is in February. One date of the file that can only be read in one way decides for all of them. */
export function startsWithDay(dates: Iterable<string | undefined>): boolean {
  let isDayFirst = false
  for (const date of dates) {
    const [, first, sign, second] = YEAR_LAST.exec(date?.trim() ?? '') ?? []
    if (sign === '.') continue
    if (Number(second) > 12) return false
    isDayFirst ||= Number(first) > 12
  }
  return isDayFirst
}

/** Dots part dates where the day comes first. */
const withYearFirst = (text: string, isDayFirst: boolean) =>
  text.replace(YEAR_LAST, (_, first: string, sign: string, second: string, year: string) =>
    sign === '.' || isDayFirst || Number(first) > 12
      ? `${year}/${second}/${first}`
      : `${year}/${first}/${second}`,
  )

/** Chinese spreadsheets write the half of the day before the time: "2024/1/5 下午 3:20". */
const withHalfLast = (text: string) =>
  text.replace(
    /(?<!\s)\s*(上午|下午)\s*([\d:.]+)/,
    (_, half: string, time: string) => ` ${time} ${half === '上午' ? 'am' : 'pm'}`,
  )

const NAMES_ZONE = /:\d\d(?:\.\d+)? ?(?:Z|[+-]\d\d)|GMT|UTC/i
const LONGEST_DATE = 80

function wallClockOf(parts: Record<string, string | undefined>): string | null {
  const { year, month, day, minute = '0', second = '0', half } = parts
  let hour = Number(parts.hour ?? 0)
  if (half && hour <= 12) hour = (hour % 12) + (half.toLowerCase() === 'p' ? 12 : 0)
  const text = `${year}-${twoDigits(month!)}-${twoDigits(day!)} ${twoDigits(hour)}:${twoDigits(minute)}:${twoDigits(second)}`
  // The 30th of February is read as a day in March.
  const exists = new Date(`${text.replace(' ', 'T')}Z`).getUTCDate() === Number(day)
  return exists ? text : null
}

/** What the user's clock showed, "YYYY-MM-DD HH:mm:ss"; Unix seconds for a text that names its zone; else null. */
export function readImportDate(written: string, { isDayFirst = false } = {}): string | number | null {
  const text = withHalfLast(withYearFirst(written.trim(), isDayFirst))
  if (text.length > LONGEST_DATE || !/\d{4}/.test(text)) return null
  let isImpossible = false
  for (const form of FORMS) {
    const parts = form.exec(text)?.groups
    if (!parts) continue
    const wallClock = wallClockOf(parts)
    if (wallClock) return wallClock
    isImpossible = true
  }
  const moment = isImpossible ? NaN : Date.parse(text)
  if (Number.isNaN(moment)) return null
  return NAMES_ZONE.test(text) ? Math.floor(moment / 1000) : today(moment)
}

/** The date in local time. What is no date is now. */
export function normalizeImportDate(
  text: string | undefined,
  now: number,
  order?: { isDayFirst: boolean },
): string | undefined {
  if (!text) return undefined
  const date = readImportDate(text, order)
  return typeof date === 'string' ? date : today(date === null ? now : date * 1000)
}

export const countUnreadableDates = (dates: readonly (string | undefined)[]): number =>
  dates.filter((date) => date?.trim() && readImportDate(date) === null).length
