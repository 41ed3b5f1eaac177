/** Which memos a list shows. Every list and search uses this one filter. */
import { formatDateToLong } from '@common/dates'
import { isMemoType, memoTypes } from '../memoTypes'
import type { MemoRecord } from '../records'
import { formsOfTag } from '../tags/tagNames'
import { factsOf, type MemoFacts } from './memoFacts'
import { hasWords, searchText, searchWords } from './searchText'

/** All conditions that are given hold together. Empty texts and lists count as not given. */
export interface MemoFilter {
  /** A tag path, or several of which one must be there. Memos of sub-tags carry the path too. */
  tag?: string | readonly string[] | null
  /** Words that must all occur in the text. */
  search?: string | null
  /** "YYYY-MM-DD"; both days count, and one without the other filters nothing. */
  start_date?: string | null
  end_date?: string | null
  source?: string | null
  /** One of `memoTypes`. Any other filters nothing. */
  type?: string | null
  /** True keeps memos that have such a file, false those that have none. */
  with_image?: boolean
  with_record?: boolean
  with_video?: boolean
  with_tag?: boolean
  with_link?: boolean
  contain_tags?: readonly string[] | null
  deny_tags?: readonly string[] | null
  /** Anything but null keeps what was created on today's month and day, in any year. */
  last_year_today?: unknown
  memo_froms?: readonly string[] | null
}

type Test = (memo: MemoFacts) => boolean

/** All texts by which memos may carry one of the paths. Empty ones name no tag. */
export function namesOfTags(paths: string | readonly string[] | null | undefined): Set<string> {
  const given = typeof paths === 'string' ? [paths] : (paths ?? [])
  return new Set(given.filter(Boolean).flatMap(formsOfTag))
}

const carriesOne = (paths: Set<string>): Test => {
  return (memo) => memo.tags.some((tag) => paths.has(tag))
}

function monthAndDay(epochMilliseconds: number): number {
  const date = new Date(epochMilliseconds)
  return date.getMonth() * 100 + date.getDate()
}

/** The conditions on all but the text, or null when there are none. `now` is epoch milliseconds. */
export function compileFilter(filter: MemoFilter, now: number): Test | null {
  const tests: Test[] = []
  const demand = (wanted: boolean | undefined, test: Test) => {
    if (wanted !== undefined) tests.push((memo) => test(memo) === !!wanted)
  }

  const { source, type, start_date, end_date, last_year_today } = filter
  if (isMemoType(type)) tests.push(memoTypes[type].holds)
  if (source) tests.push((memo) => memo.source === source)
  if (start_date && end_date) {
    const first = formatDateToLong(`${start_date} 00:00:00`)
    const last = formatDateToLong(`${end_date} 23:59:59`)
    tests.push((memo) => memo.created >= first && memo.created <= last)
  }
  for (const wanted of [namesOfTags(filter.tag), namesOfTags(filter.contain_tags)])
    if (wanted.size) tests.push(carriesOne(wanted))
  const denied = namesOfTags(filter.deny_tags)
  if (denied.size) demand(false, carriesOne(denied))
  demand(filter.with_tag, (memo) => memo.tags.length > 0)
  demand(filter.with_link, (memo) => memo.links > 0)
  demand(filter.with_image, (memo) => memo.images > 0)
  demand(filter.with_record, (memo) => memo.hasRecording)
  demand(filter.with_video, (memo) => memo.hasVideo)
  if (filter.memo_froms?.length) {
    const origins = new Set(filter.memo_froms.map((origin) => origin.toLowerCase()))
    tests.push((memo) => origins.has(memo.memoFrom))
  }
  if (last_year_today !== undefined && last_year_today !== null) {
    const today = monthAndDay(now)
    tests.push((memo) => monthAndDay(memo.created * 1000) === today)
  }
  const [only] = tests
  if (tests.length < 2) return only ?? null
  return (memo) => tests.every((test) => test(memo))
}

/** Those of the memos at hand that a list with this filter would show. `now` is epoch milliseconds. */
export function applyComplexFilters(
  memos: readonly MemoRecord[],
  filter: MemoFilter,
  now: number,
): MemoRecord[] {
  const holds = compileFilter(filter, now)
  const words = searchWords(filter.search)
  return memos.filter(
    (memo) =>
      (!holds || holds(factsOf(memo))) && (!words.length || hasWords(searchText(memo.content), words)),
  )
}
