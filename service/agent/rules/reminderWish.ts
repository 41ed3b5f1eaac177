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
  /** Without a day: the next time that the clock shows it. `eitherHalf`: nine may also be nine in the evening. "unsure": that needs a question. */
  | { kind: 'once'; time: TimeOfDay; day?: WishedDay; eitherHalf?: boolean | 'unsure' }

export interface ReminderWish {
  /** Null when the words don't say one time for sure. */
  schedule: WishedSchedule | null
  /** What is left of the words: "drink water". */
  subject: string
  /** An hour of which only its half of the day is open. */
  openHour?: number
  /** It said when, but in words that nobody here can read for sure. */
  isUnread?: boolean
}

const CHINESE_POLITE =
  '(?:[请請]|[帮幫]我|[给給]我|麻[烦煩]你?|[记記]得|(?:[别別]|不要)忘(?:了|[记記])?|到(?:[时時]候?|了)?|[记記]一?下|能不能|可不可以|可以|能|再|我?(?:想要?|希望|需要)|你){0,20}'
const ENGLISH_POLITE =
  "(?:\\b(?:please|pls|plz|hey|ok|i|(?:can|could|would|will) (?:you|u)|help me(?: to)?|(?:i need|i want|i['’]d like) you to|(?:don['’]?t|do not) forget to)[ ,]+(?![ ,])){0,20}"
const TASK = '(?:定[时時]任[务務]|提醒|[闹鬧][钟鐘])'
const ENGLISH_TASK = '(?:reminder|scheduled task|alarm)'
const CREATE = '(?:[创創]建|建立|[设設][置定]?|新建|[添增]?加|[定订訂])'
const ENGLISH_CREATE = '(?:create|set(?: up)?|add|make|give|schedule|need|want)'

const REQUEST = new RegExp(
  [
    `${CHINESE_POLITE}(?:${CREATE}(?:一?[个個])?${TASK}|提醒(?:一?下)?我[们們]?(?:一下|一[声聲])?)`,
    `${ENGLISH_POLITE}(?:remind ?(?:me|us)|(?:(?:i want|i need|i['’]d like) )?to be reminded|${ENGLISH_CREATE} (?:me )?(?:an? )?${ENGLISH_TASK}\\b|(?:don['’]?t|do not) let me forget)(?: (?:once|again)\\b)?`,
  ].join('|'),
  'i',
)
/** Only together with a time do these ask for a reminder: "六点叫我起床", but not "叫我小王". */
const CALL = new RegExp(
  `${CHINESE_POLITE}(?:(?:叫醒?|喊|通知)我|提醒)(?:一下|一[声聲])?|${ENGLISH_POLITE}(?:wake me(?: up)?|(?:ping|notify|alert|nudge) me|remind(?:er)?)\\b`,
  'i',
)
const POLITE_WORDS = new RegExp(
  `^${CHINESE_POLITE}${ENGLISH_POLITE}(?:[从從].{1,6}(?:[开開]始|起))?[\\s\\p{P}]*$`,
  'iu',
)
const GREETING = /^(?:hey|hi|hello|ok) \w+(?!\w)[\s\p{P}]*/iu

function isOnlyPolite(text: string): boolean {
  const words = text.replace(/^[\s\p{P}]+/u, '')
  return POLITE_WORDS.test(words) || POLITE_WORDS.test(words.replace(GREETING, ''))
}

const ASKS_REGULARLY =
  /^(?:请|請)?每[天日晚早周週月][^点點:：\r\n\u2028\u2029]*[点點:：].*(?:[问問给給带帶帮幫]我|[发發])/
const DENIES =
  /[没沒]有?提醒|(?:取消|停止|[删刪]除|不[用要必]|不需要|[无無]需|(?<!特)[别別]|昨[天晚]|上次|[刚剛]才|[经經]常|[总總]是?)(?:再|又|你|每天|明天)*提醒|提醒[过過]|\b(?:don['’]?t|do not|never|stop|no need to|(?:does|did(?:n['’]?t)?) [^.,?!]{1,20}) (?:ever )?remind/i
/** "Remind me what I wrote about Paris", "memos that remind me of her": unless a time is named, these look something up. */
const LOOKS_UP =
  /^(?:remind me (?:again )?)?(?:what|who|where|why|how|which)\b(?! about)|^(?:when|did|do)\b|^什[么麼][时時]候|\b(?:that|which|they|these|those) (?:always |often )?remind|(?:什[么麼]|哪[里裡些])[^，。]{0,3}$|\bi (?:wrote|noted|said)\b|[写寫][过過]|[他她它谁誰][们們]?(?:[会會]|又|老)?提醒|的(?:[笔筆][记記]|[记記][录錄]|memo)/i
const REMINDERS = '(?:reminder|alarm|scheduled task)s?\\b'
/** To see, change or end reminders that are there: "取消明天早上八点的提醒", "把提醒改到九点", "What reminders do I have?" */
const MANAGES = new RegExp(
  [
    `(?:取消|[删刪](?:除|掉|了)|[关關](?:[闭閉]|掉|了)|停(?:止|掉|用)|撤[销銷]|修改|更改|[调調]整|推[迟遲])[^，。,.!！?？\\n]{0,30}${TASK}(?!我)`,
    `${TASK}(?!我)[^，。,.!！?？\\n]{0,10}(?:取消|[删刪](?:除|掉|了)|[关關](?:[闭閉]|掉|了)|停掉|改[到成为為]|推[迟遲])`,
    `(?:查看|看看|列出|[显顯]示|管理|哪些|什[么麼]|[几幾][个個条條]?|多少[个個条條]?)(?:我?的?(?:所有|全部)的?|我的)?${TASK}(?:$|[?？。呢])`,
    `(?<![特要])(?:不[用要必]|不需要|[别別])(?:再|又)*(?:每天|明天|今天)?提醒`,
    `^${ENGLISH_POLITE}(?:(?:i want to|i need to|i['’]d like to|how (?:do|can) i) )?(?:cancel|delete|remove|stop|end|turn off|switch off|disable|change|move|edit|reschedule|postpone)\\b[^,.!?\\n]{0,40}\\b${REMINDERS}`,
    `\\b(?:what|which|how many|show|list|see|manage)(?: me)?(?: all)?(?: of)?(?: my| the)?(?: scheduled)? ${REMINDERS}`,
    `\\b(?:stop reminding|(?:don['’]?t|do not|never|no need to) remind) (?:me|us)\\b`,
  ].join('|'),
  'i',
)

/** Whether it is about reminders that are there. "提醒我取消闹钟" asks for one, and "我写过的提醒" for a memo. */
export function managesReminders(text: string): boolean {
  const found = MANAGES.exec(text)
  const asksForMore = /(?:提醒|叫醒?|喊|通知)我|\bremind (?:me|us)\b|[写寫][过過了]/i
  return found !== null && !asksForMore.test(text.slice(0, found.index))
}

const FIRST_EDGE = /^(?:[\s,，。:：]|的(?!士)|(?:to|that|of|about)\b)+/i
const LAST_EDGE = /[吗嗎]?(?<![\s,，。.!！?？-])[\s,，。.!！?？-]+$|[吗嗎]$/
/** A time behind these words belongs to what is to be done: "book a table for Friday at 8", "… by Friday at 5". */
const TIME_OF_SUBJECT =
  /(?:\b(?:to|by|before|until|till|since|from|than|between)|截止|[到至成]|[约約定订訂改]在|不晚[于於])\s*$|\b(?:if|whether|that|because)\b|\b(?:for|bring|pack|wear|to .* about) .*\b(?:meeting|appointment|interview|call|exam|class|lesson|party|dinner|wedding|birthday|trip|flight|train|show|game|match)\s*$/i
const ENDS_REPETITION =
  /\b(?:until|till|starting)\b|\bfor (?:the next )?(?:an?|\w+) (?:days?|weeks?|months?)\b|直到|[连連][续續]|持[续續]|[为為]期/i
const ANOTHER = /\b(?:and|or|also|again|then)\b|[和或再]|以及|[还還]有|然[后後]/gi

/** "Set a daily 9am reminder", "设一个明天9点开会的提醒": the same with the request in one piece. */
const inOnePiece = (text: string) =>
  text
    .replace(new RegExp(`(${CREATE}一?[个個])([^，。,]+?)的?(${TASK})(?=[\\s\\p{P}]|$)`, 'iu'), '$1$3 $2')
    .replace(
      new RegExp(
        `\\b(${ENGLISH_CREATE} (?:me )?an? )((?:\\d|daily|weekly|monthly)[^,.]*?) (${ENGLISH_TASK})\\b`,
        'i',
      ),
      '$1$3 $2 ',
    )

type Hour = { hour: number; eitherHalf?: boolean | 'unsure' } | 'open' | null

/** The hour on a clock of 24 hours. Null where no such hour is, "open" where nobody can tell which half is meant. */
function hourOf({ clock, part, day, repetition }: TimeWords): Hour {
  if (!clock) return part === 'noon' ? { hour: 12 } : null
  const { hour, half, isFace, mayBeEvening } = clock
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
  const isSoon = !repetition && (!day || ('inDays' in day && day.inDays === 0))
  if (!isFace) return { hour, ...(isSoon && mayBeEvening && { eitherHalf: 'unsure' }) }
  if (isSoon) return { hour, eitherHalf: true }
  return hour < 6 ? 'open' : { hour }
}

function scheduleOf(words: TimeWords, hour: Hour): WishedSchedule | null {
  const { clock, delay, pace, day, repetition, part, isUnclear } = words
  if (isUnclear || (repetition && day)) return null
  if (pace)
    return clock || delay || day || part || repetition
      ? null
      : { kind: 'repeating', expression: `${pace} * * *` }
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
  /** Whether it asks for a reminder by itself. Else it may still answer when. */
  isRequest: boolean
}

function toWish({ words, subject }: ReadWish): ReminderWish {
  const hour = hourOf(words)
  const isOpen = hour === 'open' && !words.isUnclear
  return {
    schedule: scheduleOf(words, hour),
    subject,
    ...(isOpen && { openHour: words.clock!.hour }),
    ...(words.isUnclear && { isUnread: true }),
  }
}

const saysDay = ({ day, repetition, delay, pace }: TimeWords) => Boolean(day ?? repetition ?? delay ?? pace)
const addsDay = (first: TimeWords, { day, clock }: TimeWords) =>
  Boolean(first.clock && !saysDay(first) && day && !clock)
const isWhole = (words: TimeWords) =>
  Boolean(words.delay ?? words.pace ?? (saysDay(words) && (words.clock ?? words.part === 'noon')))

const saysHour = ({ clock, delay, pace }: TimeWords) => Boolean(clock ?? delay ?? pace)

/** Whether a text changes the time that stands before it: "… and again at 6", "… 下午3点提醒我 …", "… except Sundays". */
const changesTime = (text: string, today: number, isRepeating: boolean) =>
  /提醒我|[再也]提醒|\bremind me|除外|除了|不用$|\b(?:except|excluding|unless|but not)\b/i.test(text) ||
  (isRepeating && ENDS_REPETITION.test(text)) ||
  Array.from(text.matchAll(ANOTHER)).some(({ 0: word, index }) => {
    const { clock, delay } = readTimeWords(text.slice(index + word.length), today).words
    return Boolean(clock ?? delay)
  })

function readWish(said: string, today: number): ReadWish {
  const text = inOnePiece(said)
  const request = REQUEST.exec(text)
  const call = request ?? CALL.exec(text)
  const after = call ? text.slice(call.index + call[0].length) : text
  let lead = readLastTimeWords(call ? text.slice(0, call.index) : '', today)
  let tail = readTimeWords(after, today)
  // "明天下午3点开会，记得提醒我"
  const isAfterthought = /^[\s\p{P}]*$/u.test(after) && Object.keys(lead.words).length === 0
  if (isAfterthought) {
    tail = readTimeWords(lead.rest.replace(/^我[们們]?[想要得]?/, ''), today)
    lead = { words: {}, rest: '' }
  }
  let isUnread = continuesTime(tail.rest) || hasTimeWords(lead.rest)
  // "周日晚上十点提醒我周一要交报告"
  if (!isUnread && tail.rest && tail.words.day && lead.words.clock && saysDay(lead.words))
    tail = { words: {}, rest: after }
  let words = joinTimeWords(lead.words, tail.words)
  let subject = tail.rest
  // Of "元旦早上十点提醒我拜年" nobody has read the first word, which is no wish of its own either.
  const isLeadUnread =
    Boolean(subject) &&
    !isOnlyPolite(/(?<![^,，。.!！?？:：;；-])[^,，。.!！?？:：;；-]*$/.exec(lead.rest)![0])
  isUnread ||= isLeadUnread || (isAfterthought && hasTimeWords(subject))
  // "晚上9点提醒我明天带伞" means tonight to most.
  isUnread ||= addsDay(lead.words, tail.words)
  if (isWhole(words)) isUnread ||= changesTime(subject, today, words.repetition !== undefined)
  else {
    const end = readLastTimeWords(subject, today)
    const endsWithTime = Object.keys(end.words).length > 0
    if (
      endsWithTime &&
      !end.words.delay &&
      (TIME_OF_SUBJECT.test(end.rest) || /^\s*for\b/i.test(subject.slice(end.rest.length)))
    )
      words = { ...words, isUnclear: true }
    else {
      isUnread ||= addsDay(words, end.words)
      words = joinTimeWords(words, end.words)
      subject = end.rest
      // In "at 9 to see Ana before lunch" the rest may well be about the time.
      isUnread ||= hasTimeWords(subject) && !(saysDay(words) && !endsWithTime)
    }
  }
  const isRequest =
    !DENIES.test(text) &&
    (saysHour(words) || !LOOKS_UP.test(text)) &&
    (Boolean(request) ||
      ASKS_REGULARLY.test(text) ||
      (call !== null && (saysHour(words) || words.part !== undefined) && isOnlyPolite(lead.rest)))
  if (isUnread) {
    words = { ...words, isUnclear: true }
    subject = withoutTimeBefore(subject, today)
  }
  const [about, before] = [subject, lead.rest].map((part) =>
    part.replace(/\s+/g, ' ').replace(FIRST_EDGE, '').replace(LAST_EDGE, ''),
  )
  return { words, subject: about || before!, isRequest }
}

const LONGEST_VAGUE_TIME = 20

/**
 * The wish that the last of these texts ends with, or null. It may take several turns: first what, and when asked,
 * when. `today` is the day of the week, for "weekly" without one.
 */
export function readReminderWish(texts: readonly string[], today: number): ReminderWish | null {
  let open: ReadWish | null = null
  let isSettled = false
  let wish: ReminderWish | null = null
  for (const text of texts) {
    const read = readWish(open && /^\d{1,2}$/.test(text) ? `at ${text}` : text, today)
    // Once the time was said, only a bare other one is about the same reminder: the first may have passed.
    const isQuestion = LOOKS_UP.test(text) || (read.subject && /[吗嗎?？]\s*$/.test(text))
    const isAnswer = isSettled
      ? saysHour(read.words) && !read.subject
      : Object.keys(read.words).length > 0 && (saysHour(read.words) || !isQuestion)
    wish = null
    if (!read.isRequest && !(open && isAnswer)) {
      // "After work" is an answer too, but no time yet.
      const isVague = text.length <= LONGEST_VAGUE_TIME && (hasTimeWords(text) || /[前后後]$/.test(text))
      if (open && !isSettled && isVague && !isQuestion) {
        open.words.isUnclear = true
        wish = toWish(open)
      } else open = null
      continue
    }
    if (open && !(read.isRequest && read.subject)) {
      // What was not understood is asked for anew, so only a whole answer takes its place.
      const { day, repetition, isUnclear } = open.words
      const words: TimeWords =
        isSettled && saysHour(read.words) && !saysDay(read.words)
          ? { day, repetition, ...read.words }
          : isSettled || isUnclear || isWhole(read.words)
            ? { ...read.words, isUnclear: read.words.isUnclear ?? !isWhole(read.words) }
            : { ...open.words, ...read.words }
      open = { ...read, words, subject: read.subject || open.subject }
    } else open = read
    wish = toWish(open)
    isSettled = Boolean(wish.schedule)
  }
  return wish
}
