/** Reads when and of what the user wants to be reminded, in Chinese or English. */
import {
  continuesTime,
  hasTimeWords,
  joinTimeWords,
  readLastTimeWords,
  readTimeWords,
  type TimeWords,
  type WishedDay,
  withoutTimeBefore,
} from './timeWords'

export interface TimeOfDay {
  /** 24 is the end of the day. */
  hour: number
  minute: number
}

export type WishedSchedule =
  /** Five cron fields. */
  | { kind: 'repeating'; expression: string }
  | { kind: 'after'; minutes: number }
  /** Without a day: the next time that the clock shows it. `eitherHalf`: nine may also be nine in the evening. */
  | { kind: 'once'; time: TimeOfDay; day?: WishedDay; eitherHalf?: boolean }

export interface ReminderWish {
  /** Null when the words don't say one time for sure. */
  schedule: WishedSchedule | null
  /** What is left of the words: "drink water". */
  subject: string
  /** An hour of which only its half of the day is open. */
  openHour?: number
}

const ASKS_TO_REMIND =
  /提醒(?:一下)?我|[个個][^，。]{0,4}提醒|定[时時]任[务務]|remind me|\ba (?:reminder|scheduled task)\b/i
const ASKS_REGULARLY = /^(?:请|請)?每[天日晚早周週月].*[点點:：].*(?:[問问給给帶带帮幫]我|[发發])/
const REQUEST =
  /(?:[请請]|[帮幫]我|麻[烦煩]你?|[记記]得|到[时時]候?)*(?:(?:[创創]建|建立|[设設][置定]?|新建|加)一?[个個](?:定[时時]任[务務]|提醒)|提醒(?:一下)?我(?:一下|一[声聲])?)|(?:please |can you |could you |help me (?:to )?)*(?:remind me|(?:create|set|add|make) (?:me )?a (?:reminder|scheduled task))(?: once\b)?/i
const EDGES = /^(?:[\s,，。:：]|(?:to|that|of|about)\b)+|[\s,，。.!！]+$/gi

export const isReminderWish = (text: string): boolean =>
  ASKS_TO_REMIND.test(text) || ASKS_REGULARLY.test(text)

type Hour = { hour: number; eitherHalf?: boolean } | 'open' | null

/** The hour on a clock of 24 hours. Null where no such hour is, "open" where nobody can tell which half is meant. */
function hourOf({ clock, part, day, repetition }: TimeWords): Hour {
  if (!clock) return part === 'noon' ? { hour: 12 } : null
  const { hour, half, isFace } = clock
  if (half) return hour >= 1 && hour <= 12 ? { hour: (hour % 12) + (half === 'p' ? 12 : 0) } : null
  if (hour === 24) return !day || ('inDays' in day && day.inDays === 0) ? { hour } : null
  if (hour === 0 || hour > 12) return hour < 24 ? { hour } : null
  const inPart = {
    smallHours: hour === 12 ? 0 : hour <= 6 ? hour : null,
    morning: hour,
    noon: hour >= 11 ? hour : hour <= 2 ? hour + 12 : null,
    afternoon: hour === 12 ? 12 : hour + 12,
    evening: hour === 12 ? 24 : hour >= 4 ? hour + 12 : null,
    // "今天半夜两点" is tomorrow to some.
    night: hour === 12 ? 24 : hour >= 6 ? hour + 12 : day ? null : hour,
  }
  if (part) return inPart[part] === null ? null : { hour: inPart[part] }
  if (!isFace) return { hour }
  const isSoon = !repetition && (!day || ('inDays' in day && day.inDays === 0))
  if (isSoon) return { hour, eitherHalf: true }
  return hour < 6 ? 'open' : { hour }
}

function scheduleOf(words: TimeWords, hour: Hour): WishedSchedule | null {
  const { clock, delay, day, repetition, part, isUnclear } = words
  if (isUnclear || (repetition && day)) return null
  if (delay) return clock || day || repetition || part ? null : { kind: 'after', minutes: delay }
  if (!hour || hour === 'open') return null
  const minute = clock?.minute ?? 0
  if (minute > 59) return null
  if (!repetition)
    return { kind: 'once', time: { hour: hour.hour, minute }, day, eitherHalf: hour.eitherHalf }
  // The end of a day is the beginning of the next, which only "every day" has by itself.
  if (hour.hour === 24 && repetition !== '* * *') return null
  return { kind: 'repeating', expression: `${minute} ${hour.hour % 24} ${repetition}` }
}

interface ReadWish {
  words: TimeWords
  subject: string
}

function toWish({ words, subject }: ReadWish): ReminderWish {
  const hour = hourOf(words)
  const isOpen = hour === 'open' && !words.isUnclear
  return { schedule: scheduleOf(words, hour), subject, ...(isOpen && { openHour: words.clock!.hour }) }
}

const saysDay = ({ day, repetition, delay }: TimeWords) => Boolean(day ?? repetition ?? delay)
const isWhole = (words: TimeWords) =>
  Boolean(words.delay ?? (saysDay(words) && (words.clock ?? words.part === 'noon')))

function readWish(text: string, today: number): ReadWish {
  const request = REQUEST.exec(text)
  const lead = readLastTimeWords(request ? text.slice(0, request.index) : '', today)
  const tail = readTimeWords(request ? text.slice(request.index + request[0].length) : text, today)
  let words = joinTimeWords(lead.words, tail.words)
  let subject = tail.rest
  let isUnread = continuesTime(subject) || hasTimeWords(lead.rest)
  if (!isWhole(words)) {
    const end = readLastTimeWords(subject, today)
    words = joinTimeWords(words, end.words)
    subject = end.rest
    // In "at 9 to see Ana before lunch" the rest may well be about the time.
    isUnread ||= hasTimeWords(subject) && !(saysDay(words) && Object.keys(end.words).length === 0)
  }
  if (isUnread) {
    words = { ...words, isUnclear: true }
    subject = withoutTimeBefore(subject, today)
  }
  const [said, before] = [subject, lead.rest].map((part) => part.replace(/\s+/g, ' ').replace(EDGES, ''))
  return { words, subject: said || before! }
}

/**
 * The wish that the last of these texts ends with, or null. It may take several turns: first what, and when asked,
 * when. `today` is the day of the week, for "weekly" without one.
 */
export function readReminderWish(texts: readonly string[], today: number): ReminderWish | null {
  let open: ReadWish | null = null
  let wish: ReminderWish | null = null
  for (const text of texts) {
    const read = readWish(text, today)
    const isAnswer = open && Object.keys(read.words).length > 0
    wish = null
    if (!isReminderWish(text) && !isAnswer) {
      open = null
      continue
    }
    if (open && !(isReminderWish(text) && read.subject)) {
      // What was not understood is asked for anew, so only a whole answer takes its place.
      const words: TimeWords =
        open.words.isUnclear || isWhole(read.words)
          ? { ...read.words, isUnclear: read.words.isUnclear ?? !isWhole(read.words) }
          : { ...open.words, ...read.words }
      open = { words, subject: read.subject || open.subject }
    } else open = read
    wish = toWish(open)
    if (wish.schedule) open = null
  }
  return wish
}
