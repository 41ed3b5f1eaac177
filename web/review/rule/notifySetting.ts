/** The review's rule as the service keeps it, and its way into the form and back. */
import { isRecord, isText } from '@common/checks'
import { twoDigits } from '@common/numbers'
import { storedTagPath } from '@web/data'
import { unescapeHtml } from '@web/services/text'
import type { DailyReviewSettings } from '@web/store'

export const SCOPES = ['all', 'tagged', 'untagged', 'noTag'] as const
export const PERIODS = ['all', '1y', '6m', '3m', '1m']
export const COUNTS = [4, 8, 12, 16, 20, 24]
export const NO_REMINDER = 'no_remind'
/** Every half hour. */
export const REMINDER_TIMES = Array.from(
  { length: 48 },
  (_, half) => `${twoDigits(Math.floor(half / 2))}:${half % 2 ? '30' : '00'}`,
)
const USUAL_COUNT = 12

export const needsTags = ({ type }: DailyReviewSettings): boolean => type === 'tagged' || type === 'untagged'

function scopeOf({ allow_tags, deny_tags, no_tags }: Record<string, unknown>): DailyReviewSettings['type'] {
  if (allow_tags) return 'tagged'
  if (deny_tags) return 'untagged'
  return Number(no_tags) ? 'noTag' : 'all'
}

/** Null for what is no record. A period or a number that it lacks matches no option of the form. */
export function formOfRecord(record: unknown): DailyReviewSettings | null {
  if (!isRecord(record)) return null
  const filter = isRecord(record.filter) ? record.filter : {}
  const tags = filter.allow_tags ?? filter.deny_tags
  return {
    id: isText(record.id) || typeof record.id === 'number' ? record.id : '',
    type: scopeOf(filter),
    selected_tags: Array.isArray(tags) ? tags.filter(isText).map(unescapeHtml) : [],
    time_period: (isText(filter.time_period) && filter.time_period) || 'all_time',
    count: Number(filter.daily_limit) || 0,
    home_notify: Number(record.home_notify) ? 1 : 0,
    at: (isText(record.at) && record.at) || NO_REMINDER,
  }
}

export function fieldsOfForm({
  type,
  selected_tags,
  time_period,
  home_notify,
  at,
  count,
}: DailyReviewSettings) {
  const tags = selected_tags.map((path) => storedTagPath(path))
  return {
    type: 'inapp',
    allow_tags: type === 'tagged' ? tags : [],
    deny_tags: type === 'untagged' ? tags : [],
    time_period: PERIODS.includes(time_period) ? time_period : 'all',
    home_notify,
    no_tags: type === 'noTag' ? 1 : '',
    at: at === NO_REMINDER ? '' : at,
    daily_limit: count || USUAL_COUNT,
  }
}
