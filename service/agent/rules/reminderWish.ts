/** Reads when and of what the user wants to be reminded, in Chinese or English. */

export interface TimeOfDay {
  hour: number
  minute: number
}

export type WishedSchedule =
  /** Five cron fields. */
  | { kind: 'repeating'; expression: string }
  | { kind: 'after'; minutes: number }
  /** Without a day: the next time that the clock shows it. */
  | { kind: 'once'; time: TimeOfDay; day?: WishedDay }

export type WishedDay =
  | { inDays: number }
  /** 0 is Sunday. */
  | { weekday: number; nextWeek: boolean }
  | { year?: number; month: number; day: number }

export interface ReminderWish {
  /** Null when the words name no time that exists. */
  schedule: WishedSchedule | null
  /** What is left of the words: "drink water". */
  subject: string
}

const NUMBER = '(?:\\d{1,4}|[零一二两兩三四五六七八九十]{1,3})'
const WEEK = '(?:周|週|星期|礼拜|禮拜)'
const DAY_SIGN = '[一二三四五六日天]'
const DAY_NAMES = ['sun', 'mon', 'tues', 'wednes', 'thurs', 'fri', 'satur']
const DAY_NAME = `(?:${DAY_NAMES.join('|')})days?`
const MONTH_NAMES = ['jan', 'feb', 'mar', 'apr', 'may', 'jun', 'jul', 'aug', 'sep', 'oct', 'nov', 'dec']
const MONTH_NAME = `(?:jan(?:uary)?|feb(?:ruary)?|mar(?:ch)?|apr(?:il)?|may|june?|july?|aug(?:ust)?|sep(?:tember)?|oct(?:ober)?|nov(?:ember)?|dec(?:ember)?)`

const ASKS_TO_REMIND =
  /提醒我|[个個][^，。]{0,4}提醒|定[时時]任[务務]|remind me|\ba (?:reminder|scheduled task)\b/i
const ASKS_REGULARLY = /^(?:请|請)?每[天日晚早周週月].*[点點:：].*(?:[问問给給带帶帮幫]我|[发發])/
const REQUEST_WORDS =
  /(?:请|請|[帮幫]我)*(?:[创創]建|建立|[设設][置定]?|新建|加)一?[个個](?:定[时時]任[务務]|提醒)|(?:请|請|[记記]得)?提醒我|(?:please |can you |help me )*(?:remind me|(?:create|set|add) a (?:reminder|scheduled task))|\bonce\b|一次/gi

export const isReminderWish = (text: string): boolean =>
  ASKS_TO_REMIND.test(text) || ASKS_REGULARLY.test(text)

function numberOf(text: string): number {
  if (/^\d+$/.test(text)) return Number(text)
  const digit = (sign = '') =>
    Math.max('零一二三四五六七八九'.indexOf(sign.replace(/[两兩]/, '二').at(-1) ?? '零'), 0)
  const [tens, ones] = text.split('十')
  return ones === undefined ? digit(tens) : (digit(tens) || 1) * 10 + digit(ones)
}

function weekdaysIn(text: string): number[] {
  const signs = Array.from(text.replace(/天/g, '日').matchAll(/[日一二三四五六]/g), ([sign]) =>
    '日一二三四五六'.indexOf(sign),
  )
  const names = DAY_NAMES.flatMap((name, day) => (text.toLowerCase().includes(`${name}day`) ? [day] : []))
  return [...new Set([...signs, ...names])]
}

/** A text from which what has been understood is taken out, so that its subject is left. */
class Words {
  constructor(public rest: string) {}

  take(pattern: string): RegExpExecArray | null {
    const found = new RegExp(pattern, 'i').exec(this.rest)
    if (found)
      this.rest = `${this.rest.slice(0, found.index)} ${this.rest.slice(found.index + found[0].length)}`
    return found
  }
}

function takeDelay(words: Words): number | null {
  const found =
    words.take(`(半|${NUMBER})\\s*[个個]?\\s*(分[钟鐘]|小[时時])[之以]?[后後]`) ??
    words.take('\\bin (half an|an?|\\d{1,4}) (minute|hour)s?\\b')
  if (!found) return null
  const [, amount = '', unit = ''] = found
  const count = /^(半|half)/i.test(amount) ? 0.5 : /^an?$/i.test(amount) ? 1 : numberOf(amount)
  return count * (/^(分|m)/i.test(unit) ? 1 : 60)
}

function takeTime(words: Words, wholeText: string): TimeOfDay | null {
  const found =
    words.take('(?:\\bat )?(?<!\\d)(\\d{1,2})[:：](\\d\\d)(?:\\s*([ap])\\.?m\\b\\.?)?') ??
    words.take(`(${NUMBER})\\s*[点點][钟鐘整]?(?:\\s*(半|[一三]刻|${NUMBER}\\s*分|\\d\\d))?`) ??
    words.take('(?:\\bat )?\\b(\\d{1,2})()\\s*([ap])\\.?m\\b\\.?') ??
    words.take("\\bat (\\d{1,2})\\b(?: o'clock)?")
  if (!found) return words.take('\\b(?:at )?noon\\b|中午') && { hour: 12, minute: 0 }
  words.take('凌晨|早上|早晨|上午|中午|下午|傍晚|晚上|夜[里裡]|\\bin the (?:morning|afternoon|evening)\\b')

  const [, hours = '', minutes = '', half = ''] = found
  const minute = { 半: 30, 一刻: 15, 三刻: 45 }[minutes] ?? numberOf(minutes.replace(/\s*分/, '') || '0')
  let hour = numberOf(hours)
  const lead = wholeText.slice(0, wholeText.indexOf(found[0]))
  const isNight = /晚|夜/.test(lead) || /\b(evening|night|tonight)\b/i.test(wholeText)
  const isLate =
    isNight || /下午/.test(lead) || /\bafternoon\b/i.test(wholeText) || (/中午/.test(lead) && hour < 6)
  if (half) hour = hour > 12 ? hour : (hour % 12) + (half.toLowerCase() === 'p' ? 12 : 0)
  else if (hour === 12 && (isNight || /凌晨/.test(lead))) hour = 0
  else if (isLate && hour < 12) hour += 12
  return hour < 24 && minute < 60 ? { hour, minute } : null
}

/** The last three cron fields. Empty for days that no calendar has; null when nothing repeats. */
function takeRepetition(words: Words, today: number): string | null {
  if (words.take('(?:每[个個]?)?工作日|\\b(?:every weekday|(?:on )?weekdays)\\b')) return '* * 1-5'
  const monthly =
    words.take(`每[个個]?月\\s*(${NUMBER})\\s*[号號日]`) ??
    words.take('\\b(?:monthly|every month) on (?:the |day )?(\\d{1,2})(?:st|nd|rd|th)?')
  if (monthly) {
    const day = numberOf(monthly[1]!)
    return day >= 1 && day <= 31 ? `${day} * *` : ''
  }
  const weekly =
    words.take(`每[个個]?${WEEK}${DAY_SIGN}(?:[、和]?${WEEK}?${DAY_SIGN})*`) ??
    words.take(`\\b(?:every|each|(?:weekly|every week) on) ${DAY_NAME}(?:(?:,? and |, )${DAY_NAME})*`)
  if (weekly) return `* * ${weekdaysIn(weekly[0]).join(',')}`
  if (words.take(`每[个個]?${WEEK}|\\b(?:weekly|every week)\\b`)) return `* * ${today}`
  const daily = '每[天日晚早]|天天|\\b(?:daily|(?:every|each) (?:day|morning|afternoon|evening|night))\\b'
  return words.take(daily) && '* * *'
}

function takeDay(words: Words): WishedDay | undefined {
  const date =
    words.take('(?:\\bon )?(\\d{4})[-/](\\d{1,2})[-/](\\d{1,2})') ??
    words.take(`(?:(\\d{4})\\s*年\\s*)?(${NUMBER})\\s*月\\s*(${NUMBER})\\s*[日号號]`)
  if (date) return { year: Number(date[1]) || undefined, month: numberOf(date[2]!), day: numberOf(date[3]!) }
  const named = words.take(`\\b(?:on )?(${MONTH_NAME}) (\\d{1,2})(?:st|nd|rd|th)?\\b`)
  if (named)
    return { month: MONTH_NAMES.indexOf(named[1]!.slice(0, 3).toLowerCase()) + 1, day: Number(named[2]) }
  if (words.take('[后後]天|\\bthe day after tomorrow\\b')) return { inDays: 2 }
  if (words.take('明[天早晚]|\\btomorrow(?: morning| afternoon| evening| night)?\\b')) return { inDays: 1 }
  if (words.take('今[天早晚]|\\b(?:today|tonight|this (?:morning|afternoon|evening))\\b'))
    return { inDays: 0 }
  const weekday =
    words.take(`(下)?[这這本个個]?${WEEK}${DAY_SIGN}`) ?? words.take(`\\b(?:on |this |next )?${DAY_NAME}`)
  return weekday ? { weekday: weekdaysIn(weekday[0])[0]!, nextWeek: Boolean(weekday[1]) } : undefined
}

function takeSchedule(words: Words, text: string, today: number): WishedSchedule | null {
  const minutes = takeDelay(words)
  if (minutes !== null) return minutes > 0 ? { kind: 'after', minutes } : null
  // The time goes first: in "每周一九点" the hour would pass for a day.
  const time = takeTime(words, text)
  const days = takeRepetition(words, today)
  if (days !== null)
    return time && days ? { kind: 'repeating', expression: `${time.minute} ${time.hour} ${days}` } : null
  const day = takeDay(words)
  return time && { kind: 'once', time, day }
}

/** `today` is the day of the week, for "weekly" without one. */
export function readReminderWish(wish: string, today: number): ReminderWish {
  const text = wish.replace(new RegExp(`(${WEEK}${DAY_SIGN})(?=${NUMBER}[点點])`), '$1 ')
  const words = new Words(text)
  const schedule = takeSchedule(words, text, today)
  const subject = words.rest
    .replace(REQUEST_WORDS, ' ')
    .replace(/\s+/g, ' ')
    .replace(/^(?:[\s,，。:：在]|(?:to|that|of|about)\b)+|[\s,，。.!！]+$/gi, '')
  return { schedule, subject }
}
