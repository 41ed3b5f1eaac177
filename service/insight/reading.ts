/** Reads the memos that an insight or the memory is made of, and counts what is in them. */
import type { ScopeFilter } from '@common/insight/scope'
import { ADDRESS_OR_TAG, tagsIn } from '@common/memos/tagRule'
import type { RunningJob } from '../jobs/jobs'
import type { StoredMemo } from '../memos/memoStore'
import { zoneClock, type ZoneClock } from '../time'
import { beginningOf, textOf } from '../words'

export interface ReadMemo {
  slug: string
  /** "YYYY-MM-DD", and the hour of that day, where the user lives. */
  day: string
  hour: number
  /** As users read them, parents included. */
  tags: string[]
  /** On one line, without its tags. */
  text: string
}

type Reader = Pick<RunningJob, 'backend' | 'account' | 'breathe'>
type Row = Pick<StoredMemo, 'id' | 'slug' | 'content' | 'created_at'>

const PAGE_SIZE = 1000
const QUOTE_LENGTH = 80
const TAGS = new RegExp(ADDRESS_OR_TAG, 'g')

/** Tags stand in memos as markup, "R&amp;D", and in a scope in either form. */
const readable = (path: string) =>
  path.replaceAll('&lt;', '<').replaceAll('&gt;', '>').replaceAll('&amp;', '&')

const toReadMemo = ({ slug, content, created_at }: Row, clock: ZoneClock): ReadMemo => {
  const time = clock.textOf(created_at)
  return {
    slug,
    day: time.slice(0, 10),
    hour: Number(time.slice(11, 13)),
    tags: tagsIn(content).map(readable),
    text: textOf(content)
      .replace(TAGS, (match) => (match.startsWith('#') ? '' : match))
      .replace(/\s+/g, ' ')
      .trim(),
  }
}

/** The live memos of a scope, oldest first. */
export async function readScope(reader: Reader, filter: ScopeFilter, zone: string): Promise<ReadMemo[]> {
  const { start_date, end_date } = filter
  const [wanted, denied] = [filter.contain_tags.map(readable), filter.deny_tags.map(readable)]
  const isInScope = ({ day, tags }: ReadMemo) =>
    (!start_date || !end_date || (day >= start_date && day <= end_date)) &&
    (wanted.length === 0 || tags.some((tag) => wanted.includes(tag))) &&
    !tags.some((tag) => denied.includes(tag))

  const clock = zoneClock(zone)
  const memos: ReadMemo[] = []
  let after = [Number.MIN_SAFE_INTEGER, 0]
  for (;;) {
    const rows = reader.backend.database.all<Row>(
      `SELECT id, slug, content, created_at FROM memos
       WHERE account = ? AND deleted_at = 0 AND (created_at, id) > (?, ?) ORDER BY created_at, id LIMIT ?`,
      [reader.account, ...after, PAGE_SIZE],
    )
    const last = rows.at(-1)
    if (!last) return memos
    memos.push(...rows.map((row) => toReadMemo(row, clock)).filter(isInScope))
    after = [last.created_at, last.id]
    await reader.breathe()
  }
}

/** Those of these memos that are live, oldest first. */
export function readChosen({ backend, account }: Reader, slugs: readonly string[], zone: string): ReadMemo[] {
  const clock = zoneClock(zone)
  return backend.database
    .all<Row>(
      `SELECT id, slug, content, created_at FROM memos
       WHERE account = ? AND deleted_at = 0 AND slug IN (SELECT value FROM json_each(?)) ORDER BY created_at, id`,
      [account, JSON.stringify(slugs)],
    )
    .map((row) => toReadMemo(row, clock))
}

/** The memos under each of their keys, the largest group first. */
export function groupsOf<Key>(
  memos: readonly ReadMemo[],
  keysOf: (memo: ReadMemo) => readonly Key[],
): [Key, ReadMemo[]][] {
  const groups = new Map<Key, ReadMemo[]>()
  for (const memo of memos)
    for (const key of keysOf(memo)) {
      if (!groups.has(key)) groups.set(key, [])
      groups.get(key)!.push(memo)
    }
  return [...groups].sort(([, a], [, b]) => b.length - a.length)
}

export const topTagsOf = ({ tags }: ReadMemo): string[] => tags.filter((tag) => !tag.includes('/', 1))

/** The beginning of a memo's text. */
export const excerptOf = ({ text }: ReadMemo): string => beginningOf(text, QUOTE_LENGTH)

/** Words by which memos of a kind give themselves away. */
export const CUES = {
  goals: /待办|待辦|计划|計劃|打算|记得|記得|下次|明天|\b(to-?do|plan|must|need to|next time|tomorrow)\b/i,
  values: /重要|值得|应该|應該|相信|意义|意義|原则|原則|\b(matters?|important|worth|believe|should)\b/i,
  emotions:
    /焦虑|焦慮|难过|難過|生气|生氣|害怕|紧张|緊張|开心|開心|平静|平靜|累|\b(anxious|sad|angry|afraid|tired|happy|calm|felt)\b/i,
  gratitude:
    /开心|開心|感谢|感謝|喜欢|喜歡|幸福|满足|滿足|\b(glad|happy|thanks?|grateful|love|enjoy(ed)?)\b/i,
  relationships:
    /朋友|妈|媽|爸|同事|孩子|家人|老师|老師|\b(friends?|mother|father|mum|mom|dad|colleagues?|family)\b/i,
}
