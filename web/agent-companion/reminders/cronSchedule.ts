/**
 * Reads, builds and describes the schedules of the agent's tasks: five cron fields for a task that repeats, a date
 * and time for one that runs once. The hours of a cron text are shown as they stand, in no zone.
 */
import dayjs from 'dayjs'
import { isRecord } from '@common/checks'
import { twoDigits } from '@common/numbers'
import type { TextValues } from '@common/texts/define'

export interface AgentCronTask {
  id: string | number
  title?: string
  task_name?: string
  /** What the agent is to do. */
  prompt?: string
  /** "active" is on. The others are "paused", "running", "missed", "completed" and "deleted". */
  status?: string
  schedule_type?: string
  schedule_expr?: string
  builtin_key?: string | null
  skill_name?: string
}

/**
 * The kinds marked editable are those that `buildScheduleExpr` can write. A custom schedule has a
 * time only where the text has five fields with a plain minute and hour.
 */
export type ParsedSchedule =
  | { kind: 'daily'; editable: true; time: string }
  | { kind: 'weekly'; editable: true; time: string; weekday: string; weekdayKey: string }
  | { kind: 'weekly-list'; editable: false; time: string; weekdays: string[]; weekdayKeys: string[] }
  | { kind: 'monthly'; editable: true; time: string; monthDay: string }
  | { kind: 'weekdays'; editable: false; time: string }
  | { kind: 'custom'; editable: false; raw: string; time?: string }

/** By day number: 0 and 7 are both Sunday. */
const WEEKDAY_KEYS = ['sunday', 'monday', 'tuesday', 'wednesday', 'thursday', 'friday', 'saturday', 'sunday']
/**
 * Monday first, with Sunday as 0. Built lists follow this order, and `weekdaysOf` takes the first
 * five as the working days.
 */
export const WEEKDAY_ORDER = ['1', '2', '3', '4', '5', '6', '0']

/**
 * Written as title to keys, since one title has several keys, then turned round for lookup by key.
 * Keys are typed as unknown so that a missing name can be looked up too, and finds nothing.
 */
const BUILTIN_TASK_TITLES: ReadonlyMap<unknown, string> = new Map(
  Object.entries({
    昨日回声: ['kovra-replay', 'replay'],
    昨天的梦: ['kovra-dreaming', 'dreaming'],
    那年今日: ['kovra-on-this-day', 'on-this-day', 'on_this_day'],
    每日新知: ['kovra-knowledge-extend', 'knowledge_extend'],
    幸福灵药: ['kovra-motivation', 'motivation'],
  }).flatMap(([title, keys]) => keys.map((key) => [key, title] as const)),
)

/**
 * A date and time joined by T; seconds and zone may be left out. It checks digits, not ranges, so
 * month 13 passes.
 */
const ONCE = /^\d{4}-\d\d-\d\dT\d\d:\d\d(:\d\d)?(Z|[+-]\d\d:\d\d)?$/

const isWithin = (field: string, least: number, most: number) =>
  /^\d\d?$/.test(field) && Number(field) >= least && Number(field) <= most
const isDayNumber = (day: string) => /^[0-7]$/.test(day)
const sundayAsZero = (day: string) => (day === '7' ? '0' : day)
/**
 * The caller must have checked that the day is 0 to 7: the `!` hides the undefined that any other
 * would give.
 */
export const weekdayKeyOf = (day: string): string => WEEKDAY_KEYS[Number(day)]!

/**
 * What fits none of the known shapes comes back as custom, so a caller needs no error handling.
 */
export function parseScheduleExpr(text?: string | null): ParsedSchedule {
  const raw = (text ?? '').trim()
  const fields = raw.split(/\s+/)
  const [minute = '', hour = '', monthDay = '', month, days = ''] = fields
  // An empty text splits into one empty field and ends here as well. Without a plain minute and
  // hour there is no time to give.
  if (fields.length !== 5 || !isWithin(minute, 0, 59) || !isWithin(hour, 0, 23))
    return { kind: 'custom', editable: false, raw }

  const time = `${twoDigits(hour)}:${twoDigits(minute)}`
  // Number drops a leading zero: `30 8 05 * *` gives day `5` at `08:30`.
  if (month === '*' && days === '*' && isWithin(monthDay, 1, 31))
    return { kind: 'monthly', editable: true, time, monthDay: String(Number(monthDay)) }
  if (month === '*' && monthDay === '*') {
    if (days === '*') return { kind: 'daily', editable: true, time }
    if (days === '1-5') return { kind: 'weekdays', editable: false, time }
    if (isDayNumber(days))
      return {
        kind: 'weekly',
        editable: true,
        time,
        weekday: sundayAsZero(days),
        weekdayKey: weekdayKeyOf(days),
      }
    // Sunday is made 0 before the Set removes duplicates: `5,1,7` gives 5, 1, 0, while `0,7`
    // shrinks to a single 0.
    const weekdays = [...new Set(days.split(',').map(sundayAsZero))]
    // A single day left over, or a part such as `1-3`, falls through to custom.
    if (weekdays.length > 1 && weekdays.every(isDayNumber))
      return { kind: 'weekly-list', editable: false, time, weekdays, weekdayKeys: weekdays.map(weekdayKeyOf) }
  }
  return { kind: 'custom', editable: false, raw, time }
}

/** The days of the week on which a schedule runs; none where it doesn't go by them. */
export function weekdaysOf(schedule: ParsedSchedule): string[] {
  // A copy, so that a caller who changes the result leaves the shared order alone.
  if (schedule.kind === 'daily') return [...WEEKDAY_ORDER]
  if (schedule.kind === 'weekdays') return WEEKDAY_ORDER.slice(0, 5)
  if (schedule.kind === 'weekly') return [schedule.weekday]
  return schedule.kind === 'weekly-list' ? schedule.weekdays : []
}

/**
 * Wants the time as two digits each, `00:00` to `23:59`. For any other it gives an empty text,
 * which the builders pass on.
 */
function expressionAt(time: string, monthDay: string | number, days: string): string {
  const [, hour, minute] = /^([01]\d|2[0-3]):([0-5]\d)$/.exec(time) ?? []
  // `hour` is still text, so `00` counts as present and midnight works: `00:30` on each day
  // becomes `30 0 * * *`.
  return hour ? `${Number(minute)} ${Number(hour)} ${monthDay} * ${days}` : ''
}

/** Empty for what is no schedule. */
export function buildScheduleExpr(
  kind: string,
  time: string,
  { weekday = '1', monthDay = '' }: { weekday?: string | number; monthDay?: string | number } = {},
): string {
  // A 7 is refused here, whereas `buildWeekdayListExpr` turns it into 0.
  if (kind === 'weekly')
    return /^[0-6]$/.test(String(weekday)) ? expressionAt(time, '*', String(weekday)) : ''
  // Any kind but weekly and monthly is built as daily.
  if (kind !== 'monthly') return expressionAt(time, '*', '*')
  // A missing day parses to NaN, which fails the range check and so gives an empty text.
  const day = Number.parseInt(String(monthDay), 10)
  return day >= 1 && day <= 31 ? expressionAt(time, day, '*') : ''
}

export function buildWeekdayListExpr(days: readonly (string | number)[], time: string): string {
  const chosen = days.map((day) => sundayAsZero(String(day).trim()))
  // Filtering the fixed order, not the input, sorts the days and drops duplicates and unknown
  // values in one go: 7, 0, 1 becomes 1, 0.
  const ordered = WEEKDAY_ORDER.filter((day) => chosen.includes(day))
  if (ordered.length === 0) return ''
  // Seven days become `*`, which is read back as daily. Monday to Friday become `1,2,3,4,5`, which
  // is read back as a weekly list and not as `weekdays`.
  return expressionAt(time, '*', ordered.length === WEEKDAY_ORDER.length ? '*' : ordered.join(','))
}

export const isOnceTask = (task: AgentCronTask): boolean => task.schedule_type === 'once'
export const isActiveTask = (task?: AgentCronTask): boolean => task?.status === 'active'

export function describeSchedule(
  task: AgentCronTask | undefined,
  translate: (key: string, values?: TextValues) => string,
): string {
  if (!task) return ''
  const say = (name: string, values?: TextValues) => translate(`agentWeixinPage.tasks.${name}`, values)
  // Comes before the cron reading, which would take a date for a custom schedule.
  if (isOnceTask(task)) {
    const text = task.schedule_expr ?? ''
    // Some engines make a date even of `soon 5`, so a text must begin like a date and an hour to
    // be parsed. Any other becomes NaN and is shown as it stands.
    const moment = dayjs(/^\d{4}-\d\d-\d\d[T ]\d/.test(text) ? Date.parse(text.replace(' ', 'T')) : NaN)
    return say('scheduleOnce', { time: moment.isValid() ? moment.format('YYYY-MM-DD HH:mm') : text })
  }
  const schedule = parseScheduleExpr(task.schedule_expr)
  // With custom ruled out here, the compiler knows that `time` is set below.
  if (schedule.kind === 'custom') return say('scheduleRepeatCustom')
  const { time } = schedule
  if (schedule.kind === 'daily') return say('scheduleDaily', { time })
  if (schedule.kind === 'weekdays') return say('scheduleWeekdays', { time })
  if (schedule.kind === 'monthly') return say('scheduleMonthly', { day: schedule.monthDay, time })
  // A single weekday is a list of one, so both weekly kinds share this wording.
  const names = weekdaysOf(schedule).map((day) => say(`weekday.${weekdayKeyOf(day)}`))
  return say('scheduleWeekly', { weekday: names.join(say('weekdaySeparator')), time })
}

export const dropPastOnceTasks = (tasks: readonly AgentCronTask[], now = Date.now()): AgentCronTask[] =>
  tasks.filter((task) => {
    const text = task.schedule_expr ?? ''
    // Month 13 passes the pattern but parses to NaN, and `NaN < now` is false, so a doubtful task
    // stays in the list.
    return !(isOnceTask(task) && ONCE.test(text) && Date.parse(text) < now)
  })

export function extractTaskList(data: unknown): AgentCronTask[] {
  // Takes a bare array, or a record with `tasks` or else `items`; anything else gives an empty
  // list.
  const list = (isRecord(data) ? [data.tasks, data.items] : [data]).find((place) => Array.isArray(place))
  return ((list ?? []) as unknown[]).filter(isRecord) as unknown as AgentCronTask[]
}

/**
 * A known skill name or builtin key outranks the task's own title. A blank title moves on to the
 * fallback, and `task_name` is reached only when that is empty too.
 */
export const builtinTaskTitle = (task: AgentCronTask | undefined, fallback = ''): string =>
  BUILTIN_TASK_TITLES.get(task?.skill_name) ??
  BUILTIN_TASK_TITLES.get(task?.builtin_key) ??
  (task?.title?.trim() || fallback || task?.task_name || '')

export const halfHourTimeOptions = (): { value: string; label: string }[] =>
  Array.from({ length: 48 }, (_, index) => {
    // Index 19 is nine whole hours and a half: `09:30`. The last, 47, gives `23:30`.
    const time = `${twoDigits(Math.floor(index / 2))}:${index % 2 ? '30' : '00'}`
    return { value: time, label: time }
  })
