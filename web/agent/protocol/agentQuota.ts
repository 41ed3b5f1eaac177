/** The points that the agent's answers use up, and the notice for hours in which they cost more. */
import { isRecord, isText } from '@common/checks'
import { recordOf, textOf } from './loose'

/**
 * One form for newer and older answers. The readers return null instead of this when no allowance
 * can be read, which is not the same as unlimited.
 */
export interface AgentQuota {
  /** The three numbers are null where there is no limit. */
  limit: number | null
  used: number | null
  remaining: number | null
  unlimited: boolean
  /**
   * Copied from the answer's own flag by normalizeAgentQuota, not worked out from the numbers.
   * normalizeUsageQuota leaves it false.
   */
  exceeded: boolean
  /**
   * Handed on as it came, text or number, without parsing; an empty value or 0 becomes null.
   */
  resetAt: string | number | null
  windowStart: string | number | null
  sourceType: string
  sourceKey: string
}

export interface PeakNoticeDialog {
  title: string
  paragraphs: string[]
}

/**
 * Also the base that limitedQuota spreads and overwrites. Callers receive copies, so this object
 * must not be handed out itself.
 */
const UNLIMITED: AgentQuota = {
  limit: null,
  used: null,
  remaining: null,
  unlimited: true,
  exceeded: false,
  resetAt: null,
  windowStart: null,
  sourceType: '',
  sourceKey: '',
}

/**
 * Number() would turn null and an empty text into 0, so these are caught first. "30" gives 30,
 * while "many" and -1 give undefined, which means "not told"; 0 is a real count.
 */
function pointsOf(value: unknown): number | undefined {
  const points = value === null || value === '' ? NaN : Number(value)
  return Number.isFinite(points) && points >= 0 ? points : undefined
}

/** Any two of the three numbers give the third. */
function limitedQuota(total?: number, used?: number, remaining?: number): AgentQuota | null {
  // A given total wins over the sum. With 20 used, 30 remaining and no total the limit is 50; if
  // one of those is missing too, it is 0 and the result is null.
  const limit = total ?? (used === undefined || remaining === undefined ? 0 : used + remaining)
  if (limit <= 0) return null
  // A given number is kept but cut to the limit; a missing one is the limit less the other. With a
  // limit of 100 and 30 remaining, used becomes 70.
  const complete = (given?: number, other?: number) =>
    Math.min(limit, given ?? (other === undefined ? 0 : Math.max(0, limit - other)))
  return {
    ...UNLIMITED,
    unlimited: false,
    limit,
    used: complete(used, remaining),
    remaining: complete(remaining, used),
  }
}

/**
 * "entitlement" goes before "daily"; a value that is no record is passed over.
 */
const allowanceIn = (answer: unknown) => [recordOf(answer).entitlement, recordOf(answer).daily].find(isRecord)

/**
 * Asks whether a field is present, whatever its value, so a block with enabled set to false counts
 * as well.
 */
export const hasEntitlementQuota = (answer: unknown): boolean =>
  ['enabled', 'total_points', 'used_points', 'remaining_points'].some((field) =>
    Object.hasOwn(allowanceIn(answer) ?? {}, field),
  )

export function normalizeAgentQuota(answer: unknown): AgentQuota | null {
  // Without either block, the top level of the answer is read as the block.
  const block = allowanceIn(answer) ?? recordOf(answer)
  if (block.enabled === false) return null
  const quota = limitedQuota(
    pointsOf(block.total_points),
    pointsOf(block.used_points),
    pointsOf(block.remaining_points),
  )
  return (
    quota && {
      ...quota,
      exceeded: block.exceeded === true,
      resetAt: (block.reset_at as AgentQuota['resetAt']) || null,
      windowStart: (block.window_start as AgentQuota['windowStart']) || null,
      sourceType: textOf(block.source_type),
      sourceKey: textOf(block.source_key),
    }
  )
}

/** Where older answers kept their counters, and what they called them. */
const OLDER = {
  places:
    'agent_usage agentUsage usage quota daily daily_quota dailyQuota daily_usage dailyUsage limits limit',
  limit: 'count total total_points limit daily_limit quota quota_total max limit_count',
  used: 'used used_points daily_used used_count consumed current',
  remaining: 'remaining remaining_points daily_remaining remaining_count available left',
}

/**
 * The order of the names is the order of preference. Absent names give undefined.
 */
const fieldsOf = (record: unknown, names: string) => names.split(' ').map((name) => recordOf(record)[name])

export function normalizeUsageQuota(answer: unknown): AgentQuota | null {
  // The answer itself comes first, then its named parts, then binding and its parts.
  const places = [answer, recordOf(answer).binding].flatMap((place) => [
    place,
    ...fieldsOf(place, OLDER.places),
  ])
  // The first place that gives a quota ends the search, and numbers from different places are not
  // mixed. For { usage: { limit: 20, used: 5 } } the top level gives nothing, then usage gives 20,
  // 5 and 15.
  for (const place of places.filter(isRecord)) {
    if (place.unlimited === true || place.is_unlimited === true) return { ...UNLIMITED }
    const [limit, used, remaining] = [OLDER.limit, OLDER.used, OLDER.remaining].map((names) =>
      fieldsOf(place, names)
        .map(pointsOf)
        .find((points) => points !== undefined),
    )
    // A used of 0 counts as known, since ?? passes over undefined and null only.
    const quota = (used ?? remaining) === undefined ? null : limitedQuota(limit, used, remaining)
    if (quota) return quota
  }
  return null
}

/**
 * Null means that there is no number to show: the quota is unknown or has no limit.
 */
export const totalRemainingPoints = (quota: AgentQuota | null): number | null =>
  !quota || quota.unlimited ? null : (pointsOf(quota.remaining) ?? 0)

/**
 * Rounds down, so 9.9 is shown as 9; what cannot be read as points is shown as 0.
 */
export const formatPoints = (value: unknown): string => String(Math.floor(pointsOf(value) ?? 0))

const pricingIn = (answer: unknown) => recordOf(recordOf(answer).pricing)
const words = (value: unknown) => (isText(value) ? value.trim() : '')

export function peakNoticeText(answer: unknown): string {
  const { status, display } = pricingIn(answer)
  return status === 'peak' ? words(recordOf(display).peak_notice_text) : ''
}

/**
 * Needs an entry text and at least one paragraph that is not blank. The entry text also serves as
 * the title when none is given.
 */
export function peakNoticeDialog(answer: unknown): PeakNoticeDialog | null {
  const { entry_text, dialog_title, dialog_paragraphs } = recordOf(pricingIn(answer).display)
  const paragraphs = Array.isArray(dialog_paragraphs) ? dialog_paragraphs.map(words).filter(Boolean) : []
  if (!words(entry_text) || paragraphs.length === 0) return null
  return { title: words(dialog_title) || words(entry_text), paragraphs }
}
