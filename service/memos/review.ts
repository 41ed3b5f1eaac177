import { createHash } from 'node:crypto'
import { wallClock } from '@common/dates'
import { tagsIn } from '@common/memos/tagRule'
import type { AccountCall, Endpoints } from '../http/routes'
import { readDocument, writeDocument } from '../storage/documents'

/** Which memos the daily review draws from, and how many. */
interface ReviewSetting {
  /** Null when not in use: clients take any list, even an empty one, for the rule that holds. */
  allow_tags: string[] | null
  deny_tags: string[] | null
  no_tags: 0 | 1
  time_period: string
  daily_limit: number
  home_notify: number
  /** When to remind, "HH:mm", or empty. */
  at: string
}

/** Drawn once a day, so that all devices show the same memos and go on at the same one. */
interface TodaysReview {
  day: string
  slugs: string[]
  progress: number
}

const DEFAULTS: ReviewSetting = {
  allow_tags: null,
  deny_tags: null,
  no_tags: 0,
  time_period: 'all',
  daily_limit: 12,
  home_notify: 1,
  at: '',
}
const LARGEST_REVIEW = 24
const DAY_SECONDS = 24 * 60 * 60
const PERIOD_DAYS: Record<string, number> = { '1y': 365, '6m': 183, '3m': 92, '1m': 31 }

const readSetting = ({ backend, session }: AccountCall) =>
  readDocument<ReviewSetting>(backend, session.account, 'review-setting')?.value ?? null

/** Each account has one setting, whose id is the account's. */
const showSetting = ({ session }: AccountCall, { home_notify, at, ...filter }: ReviewSetting) => ({
  id: session.account,
  type: 'inapp',
  home_notify,
  at,
  filter,
})

function saveSetting(call: AccountCall) {
  const { backend, fields, session } = call
  const used = (tags: string[] | null) => (tags?.length ? tags : null)
  const setting: ReviewSetting = {
    allow_tags: used(fields.texts('allow_tags')),
    deny_tags: used(fields.texts('deny_tags')),
    no_tags: fields.integer('no_tags') ? 1 : 0,
    time_period: fields.text('time_period') || DEFAULTS.time_period,
    daily_limit: Math.min(fields.integer('daily_limit') ?? DEFAULTS.daily_limit, LARGEST_REVIEW),
    home_notify: fields.integer('home_notify') ?? DEFAULTS.home_notify,
    at: fields.text('at'),
  }
  writeDocument(backend, session.account, 'review-setting', setting)
  // The next look at today's review draws by the new rules.
  writeDocument(backend, session.account, 'review-today', null)
  return showSetting(call, setting)
}

const matches = (tags: readonly string[], { allow_tags, deny_tags, no_tags }: ReviewSetting) =>
  (!allow_tags || allow_tags.some((tag) => tags.includes(tag))) &&
  !deny_tags?.some((tag) => tags.includes(tag)) &&
  (!no_tags || tags.length === 0)

function drawMemos({ backend, session }: AccountCall, setting: ReviewSetting, day: string): string[] {
  const days = PERIOD_DAYS[setting.time_period]
  const memos = backend.database.all<{ slug: string; content: string }>(
    'SELECT slug, content FROM memos WHERE account = ? AND deleted_at = 0 AND created_at >= ?',
    [session.account, days ? backend.now() - days * DAY_SECONDS : 0],
  )
  // As good as chance, and the same however often it is asked.
  const lot = (slug: string) => createHash('sha256').update(`${day} ${slug}`).digest('hex')
  return memos
    .filter(({ content }) => matches(tagsIn(content), setting))
    .map(({ slug }) => ({ slug, lot: lot(slug) }))
    .sort((a, b) => (a.lot < b.lot ? -1 : 1))
    .slice(0, setting.daily_limit)
    .map(({ slug }) => slug)
}

function todaysReview(call: AccountCall): TodaysReview {
  const { backend, session } = call
  const day = wallClock(backend.now(), session.utc_offset).slice(0, 10)
  const known = readDocument<TodaysReview | null>(backend, session.account, 'review-today')?.value
  if (known?.day === day) return known
  let setting = readSetting(call)
  if (!setting) {
    // Whoever has looked at a review has agreed to its rules.
    setting = DEFAULTS
    writeDocument(backend, session.account, 'review-setting', setting)
  }
  const review = { day, slugs: drawMemos(call, setting, day), progress: 0 }
  writeDocument(backend, session.account, 'review-today', review)
  return review
}

export const reviewEndpoints: Endpoints = {
  account: {
    'GET /api/v1/memo/notify_of_today': (call) => todaysReview(call).slugs,

    'GET /api/v1/notify_memo_progress': (call) => {
      const notify_setting_exists = readSetting(call) !== null
      return { progress: notify_setting_exists ? todaysReview(call).progress : 0, notify_setting_exists }
    },
    'POST /api/v1/notify_memo_progress': (call) => {
      const review = todaysReview(call)
      const progress = Math.min(Math.max(call.fields.integer('progress') ?? 0, 0), review.slugs.length)
      writeDocument(call.backend, call.session.account, 'review-today', { ...review, progress })
      return { progress }
    },

    // Reminders of the other type come through WeChat, which does not reach this service.
    'GET /api/v1/notify_setting/mine': (call) => {
      const setting = call.fields.text('type') === 'inapp' ? readSetting(call) : null
      return setting ? [showSetting(call, setting)] : []
    },
    'PUT /api/v1/notify_setting': saveSetting,
    'PUT /api/v1/notify_setting/:id': saveSetting,
  },
}
