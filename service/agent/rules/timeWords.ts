/**
 * Reads the words of time in a wish: "后天上午9点", "every Monday at 9". Each rule knows one kind of phrase and takes it
 * only whole. What no rule knows is left over, and whoever asked must then ask back: a reminder that was set by half of
 * what somebody said comes on the wrong day.
 */

export type WishedDay = (
  | { inDays: number }
  /** The same day of a later month, or its last one. */
  | { inMonths: number }
  /** 0 is Sunday. `week` is 0 for this week, 1 for the next; without it the nearest is meant. */
  | { weekday: number; week?: number }
  /** Without a month: the nearest that has the day. `monthsAhead` is 0 for this month. */
  | { year?: number; yearsAhead?: number; month?: number; monthsAhead?: number; day: number }
) & {
  /** The day of the week that was said besides: "Thursday, 13 March". */
  onWeekday?: number
}

type PartOfDay = 'smallHours' | 'morning' | 'noon' | 'afternoon' | 'evening' | 'night'

interface Clock {
  hour: number
  minute: number
  half?: 'a' | 'p'
  /** Said as on a clock's face: "9点" may be either half of the day. "9:00" is the morning. */
  isFace?: boolean
  /** "7:30" is the morning, but said in the afternoon it may well be the evening. */
  mayBeEvening?: boolean
}

export interface TimeWords {
  clock?: Clock
  part?: PartOfDay
  day?: WishedDay
  /** The last three cron fields. */
  repetition?: string
  /** Minutes from now. */
  delay?: number
  /** The first two cron fields of what comes all day long: "0 *" is every hour. */
  pace?: string
  /** Two answers to one question, or a phrase that may mean two things. */
  isUnclear?: boolean
}

const CHINESE_NUMBER = '(?:\\d{1,4}|[零〇一二两兩三四五六七八九十]{1,3})'
const ENGLISH_NUMBERS: Record<string, number> = {
  ...{ one: 1, two: 2, three: 3, four: 4, five: 5, six: 6, seven: 7, eight: 8, nine: 9, ten: 10, eleven: 11 },
  ...{ twelve: 12, fifteen: 15, twenty: 20, thirty: 30, forty: 40, 'forty-five': 45, fifty: 50, sixty: 60 },
}
const ENGLISH_NUMBER = `(?:\\d{1,4}|${Object.keys(ENGLISH_NUMBERS).toReversed().join('|')})`
const WEEK = '(?:周|週|星期|礼拜|禮拜)'
const WEEKDAY_SIGNS = '日一二三四五六'
const WEEKDAY_SIGN = '[一二三四五六日天]'
const DAY_NAMES = ['sun', 'mon', 'tues', 'wednes', 'thurs', 'fri', 'satur']
const DAY_NAME = `(?:${DAY_NAMES.join('|')})day`
/** Short names are words of their own ("sun", "sat"), so only some places take them. */
const SURE_DAY_NAME = `(?:${DAY_NAME}|mon|tues?|wed|thu(?:rs?)?|fri|sat(?= (?:at )?\\d))`
const SHORT_DAY_NAME = `(?:${DAY_NAME}|sun|mon|tues?|wed|thu(?:rs?)?|fri|sat)s?`
const MONTHS = ['jan', 'feb', 'mar', 'apr', 'may', 'jun', 'jul', 'aug', 'sep', 'oct', 'nov', 'dec']
const MONTH_NAME =
  '(jan(?:uary)?|feb(?:ruary)?|mar(?:ch)?|apr(?:il)?|may|june?|july?|aug(?:ust)?|sept?(?:ember)?|oct(?:ober)?|nov(?:ember)?|dec(?:ember)?)\\.?'
const ORDINAL = '(\\d{1,2})(?:st|nd|rd|th)'
const DAY_OF_MONTH = '(\\d{1,2})(?:st|nd|rd|th)?'
const LATER = '\\s*[之以]?[后後](?!天)'

function numberOf(text: string): number {
  if (/^[\d.]+$/.test(text)) return Number(text)
  const english = ENGLISH_NUMBERS[text.toLowerCase()]
  if (english !== undefined) return english
  const digit = (sign = '') =>
    Math.max('零一二三四五六七八九'.indexOf(sign.replace(/[两兩]/, '二').at(-1) ?? '零'), 0)
  const [tens, ones] = text.split('十')
  return ones === undefined ? digit(tens) : (digit(tens) || 1) * 10 + digit(ones)
}

function weekdaysIn(text: string): string {
  const signs = Array.from(text.replace(/天/g, '日').matchAll(/[日一二三四五六]/g), ([sign]) =>
    WEEKDAY_SIGNS.indexOf(sign),
  )
  const names = Array.from(text.toLowerCase().matchAll(/\b(?:sun|mon|tue|wed|thu|fri|sat)/g), ([name]) =>
    DAY_NAMES.findIndex((day) => day.startsWith(name)),
  )
  return [...new Set([...signs, ...names])].join(',')
}

const monthOf = (name: string) => MONTHS.indexOf(name.slice(0, 3).toLowerCase()) + 1

type Found = (string | undefined)[]
type Rule = [pattern: string, read: (found: Found, today: number) => TimeWords]

const DAYS_IN_UNIT: [name: RegExp, days: number][] = [
  [/^(?:天|日|d)/i, 1],
  [/^(?:周|週|星期|礼|禮|w)/i, 7],
  [/^f/i, 14],
]

/** "半", "一个半", "1.5" and "half an", "two and a half": an amount with what stands before and behind its unit. */
function waitOf(amount: string, hasHalf: boolean, unit: string, minutes = '0'): TimeWords {
  const special = { 半: 0.5, 'half an': 0.5, 'half a': 0.5, 'a quarter of an': 0.25, 'a couple of': 2 }[
    amount.toLowerCase()
  ]
  const count = (special ?? (/^an?$/i.test(amount) ? 1 : numberOf(amount))) + (hasHalf ? 0.5 : 0)
  const days = DAYS_IN_UNIT.find(([name]) => name.test(unit))?.[1]
  if (days) return Number.isInteger(count) ? { day: { inDays: count * days } } : { isUnclear: true }
  const unitMinutes = /^(?:分|m)/i.test(unit) ? 1 : unit.startsWith('刻') ? 15 : 60
  const delay = Math.round(count * unitMinutes) + numberOf(minutes)
  return delay > 0 ? { delay } : { isUnclear: true }
}

const laterMonth = (count: string, months: number): TimeWords => ({
  day: { inMonths: (/^an?$/i.test(count) ? 1 : numberOf(count)) * months },
})

const CHINESE_WAIT = `(半|\\d+\\.\\d+|${CHINESE_NUMBER})\\s*[个個]?(半)?\\s*(小时|小時|钟头|鐘頭|分[钟鐘]?|刻[钟鐘]|天|日|${WEEK})(半)?(?:[零又]?\\s*(${CHINESE_NUMBER})\\s*分[钟鐘]?)?`
const ENGLISH_WAIT = `(half an?|a quarter of an|a couple of|an?|\\d+\\.\\d+|${ENGLISH_NUMBER})( and a half)?[ -]?(minutes?|mins?|hours?|hrs?|h|days?|weeks?|fortnight)\\b( and a half)?(?:,?(?: and)? (${ENGLISH_NUMBER}) ?(?:minutes?|mins?)\\b)?`
const readWait = ([, amount, half, unit, laterHalf, minutes]: Found) =>
  waitOf(amount!, Boolean(half ?? laterHalf), unit!, minutes)

const WAITS: Rule[] = [
  [`${CHINESE_WAIT}${LATER}`, readWait],
  [`再?[过過]\\s*${CHINESE_WAIT}(?:${LATER})?`, readWait],
  [`(?:in|after) ${ENGLISH_WAIT}(?:['’]?s?['’]? time)?`, readWait],
  [`${ENGLISH_WAIT} (?:from (?:now|today)|later)\\b`, readWait],
  [`(?:再?[过過]\\s*)?(${CHINESE_NUMBER})\\s*[个個]月${LATER}`, ([, count]) => laterMonth(count!, 1)],
  [`(?:再?[过過]\\s*)?半年${LATER}`, () => laterMonth('6', 1)],
  [
    `(?:再?[过過]\\s*)?(\\d\\d?|[一二两兩三四五六七八九十])\\s*年${LATER}`,
    ([, count]) => laterMonth(count!, 12),
  ],
  [
    `in (an?|${ENGLISH_NUMBER}) (month|year)s?\\b(?:['’]?s?['’]? time)?`,
    ([, count, unit]) => laterMonth(count!, unit!.toLowerCase() === 'year' ? 12 : 1),
  ],
]

/** Only steps that fill an hour or a day come at even distances. */
function paceOf(amount: string, unit: string): TimeWords {
  const isHour = /^(?:[小钟鐘]|h)/i.test(unit)
  const isHalf = /^(?:半|half)/i.test(amount)
  const count = isHalf ? 30 : numberOf(amount || '1')
  const isEven = count > 0 && (isHour && !isHalf ? 24 : 60) % count === 0
  if (!isEven || (isHalf && !isHour)) return { isUnclear: true }
  if (isHour && !isHalf) return { pace: count === 1 ? '0 *' : `0 */${count}` }
  return { pace: count === 1 ? '* *' : `*/${count} *` }
}

const monthly = ([, day]: Found): TimeWords => {
  const number = numberOf(day!)
  return number >= 1 && number <= 31 ? { repetition: `${number} * *` } : { isUnclear: true }
}
const yearly = (month: number, day: number): TimeWords => ({ repetition: `${day} ${month} *` })
const weekly = ([days]: Found): TimeWords => ({ repetition: `* * ${weekdaysIn(days!)}` })

const REPETITIONS: Rule[] = [
  [
    `(?:每[隔个個]?|隔)(半|${CHINESE_NUMBER})?\\s*[个個]?\\s*(小时|小時|钟头|鐘頭|分[钟鐘])(?!半)`,
    ([, amount, unit]) => paceOf(amount ?? '', unit!),
  ],
  [
    `(?:every|each) (?:(half)(?: an)? |(${ENGLISH_NUMBER}) )?(hours?|hrs?|minutes?|mins?)\\b|hourly\\b`,
    ([, half, amount, unit]) => paceOf(half ?? amount ?? '', unit ?? 'hour'),
  ],
  [
    `每[个個]?工作日|工作日(?:每天)?|每?${WEEK}一(?:到|至|[-~—])${WEEK}?五(?:每天)?|(?:every|each) weekday\\b|(?:on )?weekdays\\b|(?:every )?monday (?:to|through|till) friday\\b`,
    () => ({ repetition: '* * 1-5' }),
  ],
  ['每[个個]?[周週]末|(?:every|each) weekend\\b|(?:on |at )?weekends\\b', () => ({ repetition: '* * 6,0' })],
  [`每[个個]?月的?\\s*(${CHINESE_NUMBER})\\s*[号號日]`, monthly],
  [`(?:monthly|(?:every|each) month) on (?:the |day )?${DAY_OF_MONTH}\\b`, monthly],
  [`(?:on )?(?:the )?${ORDINAL} (?:day )?(?:of )?(?:every|each) month\\b`, monthly],
  [
    `每年的?\\s*(${CHINESE_NUMBER})\\s*月\\s*(${CHINESE_NUMBER})\\s*[日号號]`,
    ([, month, day]) => yearly(numberOf(month!), numberOf(day!)),
  ],
  [
    `(?:(?:every|each) year on |yearly on |every )${MONTH_NAME} (?:the )?${DAY_OF_MONTH}(?![:\\d])(?![a-z])`,
    ([, month, day]) => yearly(monthOf(month!), Number(day)),
  ],
  // "每周一三点" is Monday at three, not Monday and Wednesday.
  [`每[个個]?${WEEK}${WEEKDAY_SIGN}(?:[、,，和与與及跟]?${WEEK}?${WEEKDAY_SIGN}(?![十点點]))*`, weekly],
  [
    `(?:every|each|weekly on|every week on) ${SHORT_DAY_NAME}\\b(?:(?:,? (?:and|&) |, ?)${SHORT_DAY_NAME}\\b)*`,
    weekly,
  ],
  [`(?:on )?${DAY_NAME}s\\b(?:(?:,? (?:and|&) |, ?)${DAY_NAME}s\\b)*`, weekly],
  [`每[个個]?${WEEK}(?!末)|(?:weekly|every week)\\b`, (_, today) => ({ repetition: `* * ${today}` })],
  ['每[天日]|天天|daily\\b|(?:every|each) (?:single )?day\\b', () => ({ repetition: '* * *' })],
  ['每[个個]?早上?', () => ({ repetition: '* * *', part: 'morning' })],
  ['每[个個]?晚上?', () => ({ repetition: '* * *', part: 'evening' })],
  [
    '(?:every|each) (morning|afternoon|evening|night)\\b',
    ([, part]) => ({ repetition: '* * *', part: part!.toLowerCase() as PartOfDay }),
  ],
]

const MONTHS_AHEAD: Record<string, number> = { 下下: 2, 下: 1, next: 1 }
const WEEKS_AHEAD: Record<string, number | undefined> = { 下下: 2, 下: 1, 这: 0, 這: 0, 本: 0 }
const dayInMonth = (month: string, day: string, year?: string): TimeWords => ({
  day: { year: Number(year) || undefined, month: monthOf(month), day: Number(day) },
})
const weekdayOf = (name: string) => Number(weekdaysIn(name))
/** The place of a day in a week that begins on Monday. */
export const fromMonday = (weekday: number): number => (weekday + 6) % 7

const YEARS_AHEAD: Record<string, number> = { 今: 0, 明: 1, 后: 2, 後: 2 }
const nextYear = (month: string, day: string): TimeWords => ({
  day: { yearsAhead: 1, month: monthOf(month), day: Number(day) },
})

const DAYS: Rule[] = [
  [
    '(?:on )?(\\d{4})[-/.](\\d{1,2})[-/.](\\d{1,2})(?!\\d)',
    ([, year, month, day]) => ({ day: { year: Number(year), month: Number(month), day: Number(day) } }),
  ],
  [
    `(?:(?:(\\d{4})|([今明后後]))\\s*年的?)?\\s*(${CHINESE_NUMBER})\\s*月\\s*(${CHINESE_NUMBER})\\s*[日号號]`,
    ([, year, ahead, month, day]) => ({
      day: {
        ...(year ? { year: Number(year) } : ahead && { yearsAhead: YEARS_AHEAD[ahead] }),
        month: numberOf(month!),
        day: numberOf(day!),
      },
    }),
  ],
  [`next year,? on ${MONTH_NAME} ${DAY_OF_MONTH}(?![:\\d])`, ([, month, day]) => nextYear(month!, day!)],
  [`(?:on )?${MONTH_NAME} ${DAY_OF_MONTH},? next year\\b`, ([, month, day]) => nextYear(month!, day!)],
  [
    `(下下|下|[这這本])[个個]?月的?\\s*(${CHINESE_NUMBER})\\s*[日号號]`,
    ([, ahead, day]) => ({ day: { monthsAhead: MONTHS_AHEAD[ahead!] ?? 0, day: numberOf(day!) } }),
  ],
  [`next month,? on the ${ORDINAL}\\b`, ([, day]) => ({ day: { monthsAhead: 1, day: Number(day) } })],
  [`(${CHINESE_NUMBER})\\s*[日号號]`, ([, day]) => ({ day: { day: numberOf(day!) } })],
  [
    `(?:on )?(?:the )?${DAY_OF_MONTH}(?: of)? ${MONTH_NAME}(?:,? (\\d{4})(?![:\\d]))?(?![a-z])`,
    ([, day, month, year]) => dayInMonth(month!, day!, year),
  ],
  [
    `(?:on )?${MONTH_NAME} (?:the )?${DAY_OF_MONTH}(?![:\\d])(?:,? (\\d{4})(?![:\\d]))?(?![a-z])`,
    ([, month, day, year]) => dayInMonth(month!, day!, year),
  ],
  [
    `(?:on )?the ${ORDINAL}(?: of (this|next) month)?\\b(?! of)`,
    ([, day, month]) => ({
      day: { ...(month && { monthsAhead: MONTHS_AHEAD[month.toLowerCase()] ?? 0 }), day: Number(day) },
    }),
  ],
  ['大[后後]天', () => ({ day: { inDays: 3 } })],
  ['[后後]天|the day after tomorrow\\b', () => ({ day: { inDays: 2 } })],
  ['明早', () => ({ day: { inDays: 1 }, part: 'morning' })],
  ['明晚', () => ({ day: { inDays: 1 }, part: 'evening' })],
  ['明[天日儿兒]|(?:tomm?orr?ow|tmrw?|tmw)\\b', () => ({ day: { inDays: 1 } })],
  ['今早', () => ({ day: { inDays: 0 }, part: 'morning' })],
  ['今晚|tonight\\b', () => ({ day: { inDays: 0 }, part: 'evening' })],
  ['今[天日]|today\\b', () => ({ day: { inDays: 0 } })],
  [
    'this (morning|afternoon|evening)\\b',
    ([, part]) => ({ day: { inDays: 0 }, part: part!.toLowerCase() as PartOfDay }),
  ],
  [
    `(下下|下|[这這本])?[个個]?${WEEK}(${WEEKDAY_SIGN})`,
    ([, ahead, sign]) => ({ day: { weekday: weekdayOf(sign!), week: WEEKS_AHEAD[ahead ?? ''] } }),
  ],
  [
    `(?:next week,?(?: on)? (${DAY_NAME})|(?:on )?(${DAY_NAME}) next week)\\b`,
    ([, first, second]) => ({ day: { weekday: weekdayOf(first ?? second!), week: 1 } }),
  ],
  [
    `next (${SURE_DAY_NAME})\\b`,
    // On a Wednesday "next Friday" is the day after tomorrow to some, and nine days off to others.
    ([, name], today) =>
      fromMonday(weekdayOf(name!)) > fromMonday(today)
        ? { isUnclear: true }
        : { day: { weekday: weekdayOf(name!), week: 1 } },
  ],
  [
    `(?:on |this coming |this |coming )?(${SURE_DAY_NAME}|(?<=(?:on|this) )(?:sat|sun))\\b`,
    ([, name]) => ({ day: { weekday: weekdayOf(name!) } }),
  ],
]

const EXACT_HOUR = `(?:\\d{1,2}|${Object.keys(ENGLISH_NUMBERS).slice(0, 12).join('|')})`
const CHINESE_MINUTES = '\\d{1,2}|[二三四五]?十[一二三四五六七八九]?|[零〇][一二三四五六七八九]'
const MINUTES_OF: Record<string, number> = { 半: 30, 一刻: 15, 三刻: 45 }
const clock = (hour: number, minute: number, more?: Partial<Clock>): TimeWords => ({
  clock: { hour, minute, ...more },
})
const halfOf = (letter?: string): Partial<Clock> => ({ half: letter?.toLowerCase() as 'a' | 'p' | undefined })
/** "ten to nine", "quarter past nine". */
const aside = (minutes: number, side: string, hour: string) =>
  side.toLowerCase() === 'to'
    ? clock((numberOf(hour) + 11) % 12 || 12, 60 - minutes, { isFace: true })
    : clock(numberOf(hour), minutes, { isFace: true })

const CLOCKS: Rule[] = [
  [
    '(?:at |around |about )*(\\d{1,2})[:：.](\\d\\d)\\s*([ap])\\.?m\\b\\.?',
    ([, hour, minute, half]) => clock(Number(hour), Number(minute), halfOf(half)),
  ],
  [
    '(?:at |around |about )*(\\d{1,2})[:：](\\d\\d)(?![\\d:])',
    // "3:00" may be said of the afternoon, "03:00" can't be.
    ([, hour, minute]) =>
      clock(Number(hour), Number(minute), {
        isFace: /^[1-5]$/.test(hour!),
        mayBeEvening: /^(?:[6-9]|1[01])$/.test(hour!),
      }),
  ],
  [
    '(?:at |around |about )(\\d{1,2})\\.(\\d\\d)(?![\\d.])',
    ([, hour, minute]) => clock(Number(hour), Number(minute), { isFace: true }),
  ],
  [
    `(${CHINESE_NUMBER})\\s*(?:[点點]|[时時](?!候))\\s*[钟鐘整正]?\\s*(?:[过過]?(半|[一三]刻)|(${CHINESE_MINUTES})(?:\\s*分(?![钟鐘]?[之以]?[后後])|(?!\\d|\\s*[个個人名位次遍条本杯点點])))?`,
    ([, hour, part, minutes]) =>
      clock(numberOf(hour!), part ? MINUTES_OF[part]! : numberOf(minutes ?? '0'), {
        isFace: true,
      }),
  ],
  [
    `(?:at |around |about )*(${EXACT_HOUR})\\s*([ap])\\.?m\\b\\.?`,
    ([, hour, half]) => clock(numberOf(hour!), 0, halfOf(half)),
  ],
  [`(?:at )?half past (${EXACT_HOUR})\\b`, ([, hour]) => aside(30, 'past', hour!)],
  [`(?:at )?(?:a )?quarter (past|to) (${EXACT_HOUR})\\b`, ([, side, hour]) => aside(15, side!, hour!)],
  [
    `(?:at )?(five|ten|twenty|5|10|20)(?: minutes)? (past|to) (${EXACT_HOUR})\\b`,
    ([, minutes, side, hour]) => aside(numberOf(minutes!), side!, hour!),
  ],
  [
    `(?:(?:at|around|about) )+(${EXACT_HOUR})(?: (fifteen|thirty|forty-five))?(?:ish| o['’]?clock| sharp)?\\b(?![:./-]\\d|\\s*(?:minutes?|mins?|hours?|days?|weeks?|to ${EXACT_HOUR}\\b))`,
    ([, hour, minutes]) => clock(numberOf(hour!), numberOf(minutes ?? '0'), { isFace: true }),
  ],
  [`(${EXACT_HOUR}) o['’]?clock\\b`, ([, hour]) => clock(numberOf(hour!), 0, { isFace: true })],
  ['(?:at )?(?:12 )?(?:noon|midday)\\b', () => clock(12, 0)],
  ['午夜|(?:at )?midnight\\b', () => clock(24, 0)],
]

const PARTS: Rule[] = [
  ['凌晨', () => ({ part: 'smallHours' })],
  [
    `清晨|大?清早|早晨|早上|上午|早(?=\\s*${CHINESE_NUMBER}\\s*[点點:：])|(?:in the )?mornin(?:g\\b|['’]?(?!\\w))|a\\.?m\\b\\.?`,
    () => ({ part: 'morning' }),
  ],
  ['中午|正午', () => ({ part: 'noon' })],
  ['下午|午[后後]|(?:in the )?afternoon\\b|p\\.?m\\b\\.?', () => ({ part: 'afternoon' })],
  [
    `傍晚|晚上|晚[间間]|晚(?=\\s*${CHINESE_NUMBER}\\s*[点點:：])|(?:in the )?evening\\b`,
    () => ({ part: 'evening' }),
  ],
  ['半夜|深夜|夜[里裡晚]|(?:at )?night\\b', () => ({ part: 'night' })],
]

/** Waits first: "3天后" begins like a date, and "2小时后" like a clock. */
const RULES = [...WAITS, ...REPETITIONS, ...DAYS, ...CLOCKS, ...PARTS].map(
  ([pattern, read]) => [new RegExp(`(?:${pattern})`, 'iy'), read] as const,
)
const FILLER =
  /(?:[\s,，、。.!！:：()（）]|的|在|于|於|那?就|大[概约約]|左右|吧|[请請]|please\b|for(?= )|once\b|一次|准时|準時|以[后後](?=每)|exactly\b|[从從]今天?(?:[开開]始|起)|(?:starting|from) (?:today|now)(?: on)?\b)+/iy

/** "Thursday, 13 March" and "明天周四" name one day twice; whether they agree is seen in the calendar. */
function joinDays(first: WishedDay, second: WishedDay): WishedDay | null {
  const [weekday, date] = 'weekday' in first ? [first, second] : [second, first]
  if (!('weekday' in weekday) || weekday.week !== undefined || 'weekday' in date) return null
  return { ...date, onWeekday: weekday.weekday }
}

/** Two texts that each answer the same question contradict each other, unless the second corrects the first. */
export function joinTimeWords(first: TimeWords, second: TimeWords): TimeWords {
  const day = first.day && second.day && joinDays(first.day, second.day)
  const isTwice = Object.keys(first).some(
    (name) => name !== 'part' && name in second && !(name === 'day' && day),
  )
  const contradicts = first.part && second.part && first.part !== second.part
  return { ...first, ...second, ...(day && { day }), ...((isTwice || contradicts) && { isUnclear: true }) }
}

/** Takes as many phrases of time as stand at the beginning of a text, and answers what follows them. */
export function readTimeWords(text: string, today: number): { words: TimeWords; rest: string } {
  let words: TimeWords = {}
  let end = 0
  const take = (pattern: RegExp) => {
    pattern.lastIndex = end
    const found = pattern.exec(text)
    if (found) end = pattern.lastIndex
    return found
  }
  for (;;) {
    const before = end
    take(FILLER)
    let isRead = false
    for (const [pattern, read] of RULES) {
      const found = take(pattern)
      if (!found) continue
      words = joinTimeWords(words, read(found, today))
      isRead = true
      break
    }
    if (!isRead) return { words, rest: text.slice(before === 0 ? end : before) }
  }
}

/** Phrases of time at the end stand within so many characters. */
const LONGEST_END = 80

/** The same for the end of a text: "call Ana tomorrow at 9". `rest` is what stands before. */
export function readLastTimeWords(text: string, today: number): { words: TimeWords; rest: string } {
  const whole = text.trimEnd()
  for (let start = Math.max(0, whole.length - LONGEST_END); start < whole.length; start++) {
    // English words are taken whole.
    if (/[a-z\d]{2}/i.test(whole.slice(Math.max(0, start - 1), start + 1))) continue
    const { words, rest } = readTimeWords(whole.slice(start), today)
    if (
      Object.keys(words).length > 0 &&
      /^[\s\p{P}]*(?:(?:吧|一次|左右|[谢謝]+|please|thanks?)[\s\p{P}]*)?$/iu.test(rest)
    )
      return { words, rest: whole.slice(0, start) }
  }
  return { words: {}, rest: text }
}

const LEFT_OVER = new RegExp(
  [
    `(?:(?<!\\d)\\d+|(?<![一二两兩三四五六七八九十半几幾])[一二两兩三四五六七八九十半几幾]+)\\s*(?:[个個]\\s*)?(?:天|号|號|${WEEK}|月|年|小时|小時|钟头|鐘頭|分[钟鐘]|刻|秒|次)`,
    '(?<!\\d)\\d+\\s*[点點时時日]|(?<![二三四五六七八九十])[二三四五六七八九十]+[点點]|一[点點](?=[钟鐘半整])',
    `每|隔|${WEEK}[一二三四五六日天末]|星期|[今明昨][天日早晚年]|[后後]天|[上下这這本][个個]?[周週月]|[月年][底初末]`,
    '差[^，。]{1,4}[分刻]|上午|下午|早上|早晨|晚上|中午|凌晨|傍晚|半夜|一会|一會|[待等]会|[待等]會|稍[后後]|除了|直到|[开開]始|提前',
    '元旦|春[节節]|除夕|元宵|清明|端午|七夕|中秋|[国國][庆慶]|[圣聖][诞誕]|情人[节節]|[父母][亲親][节節]|生日那?[天日]',
    '\\b(?:every|each|daily|weekly|monthly|yearly|hourly|today|tomorrow|tonight|yesterday|mornings?|afternoons?|evenings?|nights?|noon|midnight|weekends?|weekdays?|years?|months?|weeks?|fortnight|days?|hours?|minutes?|later|soon|until|till|before|after|starting|except|twice|christmas|easter|thanksgiving|halloween|new year)\\b',
    `\\b${DAY_NAME}s?\\b|\\b\\d{1,2}(?:st|nd|rd|th|\\s*[ap]m|[:/]\\d{1,2})\\b`,
  ].join('|'),
  'i',
)
const CONTINUATION =
  /^[\s,，]*(?:[到至和或与與跟](?=\s*(?:[\d一二两兩三四五六七八九十早晚每]|[上下中]午|[周週]|星期|[今明后後][天日]))|差(?=.{1,3}[分刻])|前(?![往台端男女])|-|以前|之前|之[间間]|(?:and|or|to|until|till|-|–|by)\s+\d+|and\b|or\b|until\b|till\b|except\b|starting\b|from\b|before\b|after\b|but\b)/i

/** Whether a text holds words of time that nobody has read. */
export const hasTimeWords = (text: string): boolean => LEFT_OVER.test(text)

/** Whether what follows a time still belongs to it: "… 到 10 点", "… except Sundays". */
export const continuesTime = (text: string): boolean =>
  CONTINUATION.test(text) || text.trimStart().search(LEFT_OVER) === 0

/** A text without the words of time that it begins with, read or not, as far as can be told. */
export function withoutTimeBefore(text: string, today: number): string {
  const [, before = '', wish] = /^(.*?)\bto (?=\p{L})(.*)$/isu.exec(text) ?? []
  if (wish && hasTimeWords(before)) return wish
  return readTimeWords(text.replace(CONTINUATION, ' '), today).rest
}
