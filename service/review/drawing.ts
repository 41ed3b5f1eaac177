/** Draws the memos of a day's review. It works on ids from the indexes, and reads next to no text. */
import { createHash } from 'node:crypto'
import { DAY_SECONDS } from '@common/durations'
import { tagsIn } from '@common/memos/tagRule'
import type { Backend } from '../backend'
import { memosWithTag, textOf } from '../words'

/** Which memos the daily review draws from, and how many. */
export interface ReviewRule {
  /** Null when not in use: clients take any list, even an empty one, for the rule that holds. */
  allow_tags: string[] | null
  deny_tags: string[] | null
  no_tags: 0 | 1
  time_period: string
  daily_limit: number
}

export const PERIOD_DAYS = new Map(Object.entries({ '1y': 365, '6m': 183, '3m': 92, '1m': 31 }))
/** A text with a "#" nearly always has a tag. So many of them are read, to find those that have none. */
const MOST_READ = 1000

/** As good as chance, and the same for the same seed. */
function pick(ids: readonly number[], count: number, seed: number): number[] {
  const left = [...ids]
  return Array.from({ length: Math.min(count, ids.length) }, (_, turn) => {
    const place = createHash('sha256').update(`${seed} ${turn}`).digest().readUInt32BE() % left.length
    const id = left[place]!
    left[place] = left.at(-1)!
    left.pop()
    return id
  })
}

/** The slugs, in the order of the review. Only memos from before `dayBegin`, in Unix seconds, are old enough. */
export function drawMemos(backend: Backend, account: number, rule: ReviewRule, dayBegin: number): string[] {
  const { database } = backend
  const days = PERIOD_DAYS.get(rule.time_period)
  const from = days ? dayBegin - days * DAY_SECONDS : Number.MIN_SAFE_INTEGER
  function idsOfPeriod(condition = 'TRUE'): number[] {
    const { ids } = database.get<{ ids: string }>(
      `SELECT json_group_array(id) AS ids FROM memos
       WHERE account = ? AND deleted_at = 0 AND created_at >= ? AND created_at < ? AND ${condition}`,
      [account, from, dayBegin],
    )!
    return JSON.parse(ids) as number[]
  }
  const read = (id: number) =>
    database.get<{ slug: string; content: string }>('SELECT slug, content FROM memos WHERE id = ?', id)!
  const withoutTags = () => [
    ...idsOfPeriod("instr(content, '#') = 0"),
    ...pick(idsOfPeriod("instr(content, '#') > 0"), MOST_READ, dayBegin).filter(
      (id) => tagsIn(read(id).content).length === 0,
    ),
  ]
  const withAnyOf = (tags: readonly string[]) =>
    new Set(tags.flatMap((tag) => memosWithTag(backend, account, textOf(tag))))

  const allowed = rule.allow_tags && withAnyOf(rule.allow_tags)
  const denied = withAnyOf(rule.deny_tags ?? [])
  const candidates = (rule.no_tags ? withoutTags() : idsOfPeriod()).filter(
    (id) => (allowed?.has(id) ?? true) && !denied.has(id),
  )
  return pick(candidates, rule.daily_limit, dayBegin).map((id) => read(id).slug)
}
