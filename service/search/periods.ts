/** Reads "last month", "去年" and the like in a question. */

/** Days as "YYYY-MM-DD": the first one, and the one after the last. */
export type Days = [first: string, after: string]

const UNITS = { day: /day|[天日]/, week: /week|周|週|星期/, month: /month|月/, year: /year|年/ }
type Unit = keyof typeof UNITS

/** Each with how many units it lies back. */
const NAMED: [RegExp, Unit, number][] = [
  [/\btoday\b|今天/i, 'day', 0],
  [/\byesterday\b|昨天/i, 'day', 1],
  [/\bthis week\b|[本这這][个個]?(?:周|週|星期)/i, 'week', 0],
  [/\blast week\b|上[个個]?(?:周|週|星期)/i, 'week', 1],
  [/\bthis month\b|[本这這][个個]?月/i, 'month', 0],
  [/\blast month\b|上[个個]?月/i, 'month', 1],
  [/\bthis year\b|今年/i, 'year', 0],
  [/\blast year\b|去年/i, 'year', 1],
  [/前年/, 'year', 2],
]
const RECENT =
  /\b(?:last|past) (\d{1,3}) (day|week|month|year)s?\b|(?:最近|过去|過去|近)\s*(\d{1,3})\s*[个個]?(天|周|週|星期|月|年)/i
/**
 * In English a year counts only behind "in", so "the last word of 1984" names no period.
 */
const YEAR = /\bin ((?:19|20)\d\d)\b|((?:19|20)\d\d)\s*年(?:\s*(1[0-2]|0?[1-9])\s*月)?/i

/**
 * Months count from 0, and values out of range roll over: `dayOf(2025, -1, 1)` is "2024-12-01".
 * The callers subtract freely because of this.
 */
const dayOf = (year: number, month: number, date: number) =>
  new Date(Date.UTC(year, month, date)).toISOString().slice(0, 10)

/** The period that a question names, and the words that name it. `today` is "YYYY-MM-DD". */
export function periodIn(question: string, today: string): { words: string; days: Days } | null {
  const now = new Date(today)
  const [year, month, date] = [now.getUTCFullYear(), now.getUTCMonth(), now.getUTCDate()]
  // Sunday is 0 in `getUTCDay`, so the shift by 6 makes Monday 0. Wednesday the 15th gives (3 + 6)
  // % 7 = 2, hence the 13th.
  const monday = date - ((now.getUTCDay() + 6) % 7)
  const startOf: Record<Unit, (back: number) => string> = {
    day: (back) => dayOf(year, month, date - back),
    week: (back) => dayOf(year, month, monday - 7 * back),
    month: (back) => dayOf(year, month - back, 1),
    year: (back) => dayOf(year - back, 0, 1),
  }
  for (const [pattern, unit, back] of NAMED) {
    const [words] = pattern.exec(question) ?? []
    // The period ends where the next unit starts, which is one less back: last month runs from
    // `month(1)` to `month(0)`, this month to `month(-1)`.
    if (words) return { words, days: [startOf[unit](back), startOf[unit](back - 1)] }
  }

  const recent = RECENT.exec(question)
  if (recent) {
    const count = Number(recent[1] ?? recent[3])
    const of = (unit: Unit) => (UNITS[unit].test((recent[2] ?? recent[4]!).toLowerCase()) ? count : 0)
    // One unit gets the count and the others 0. On 2025-01-15 "past 3 days" starts on the 12th and
    // ends before the 16th, so today comes on top of the three.
    const first = dayOf(year - of('year'), month - of('month'), date - of('day') - 7 * of('week'))
    return { words: recent[0], days: [first, startOf.day(-1)] }
  }

  const dated = YEAR.exec(question)
  if (!dated) return null
  const named = Number(dated[1] ?? dated[2])
  // A month given as 12 becomes 11 to 12, and month 12 rolls over to January of the next year.
  // Without a month the whole year is taken.
  const [from, to] = dated[3] ? [Number(dated[3]) - 1, Number(dated[3])] : [0, 12]
  return { words: dated[0], days: [dayOf(named, from, 1), dayOf(named, to, 1)] }
}
