/** What the list under a "#" or "@" offers. */
import { getMemoUrl, memoUrls } from '@common/pages/memoAddress'
import { DBUtil } from '@web/data'
import { markWords, plainTextOf, type TextPart, unescapeHtml } from '@web/services/text'
import type { Suggestion } from '../engine/suggestions'

export interface SuggestionRow {
  /** Takes the place of what was typed, the sign included. */
  insertion: string
  /** What the row says, cut at the words that were typed. */
  label: TextPart[]
  /** When the offered memo was written. */
  date?: string
  /** Choosing it makes a new tag. */
  isNew?: boolean
}

interface TagSuggestionItem {
  name: string
  isNew: boolean
}

/** Tags that hold the query: first those that begin with it, or whose last part does. */
export function matchingTags(names: readonly string[], query: string): TagSuggestionItem[] {
  const wanted = query.toLowerCase()
  const isPrefix = (name: string) =>
    name.startsWith(wanted) || name.slice(name.lastIndexOf('/') + 1).startsWith(wanted)
  const found = names.filter((name) => name.toLowerCase().includes(wanted))
  const isKnown = found.some((name) => name.toLowerCase() === wanted)
  const [first, rest] = [true, false].map((isFirst) =>
    found.filter((name) => isPrefix(name.toLowerCase()) === isFirst),
  )
  return [
    ...[...first!, ...rest!].map((name) => ({ name, isNew: false })),
    ...(isKnown || !query.trim() ? [] : [{ name: query, isNew: true }]),
  ]
}

/** All tags are read once, as the sign is written: their list then keeps step with the fastest typist. */
function tagRows() {
  const reading = DBUtil.getTags().then((tags) => tags.map(({ name }) => unescapeHtml(name)).filter(Boolean))
  return async (query: string): Promise<SuggestionRow[]> => {
    const items = query
      ? matchingTags(await reading, query)
      : (await DBUtil.loadLatestTagNames()).map((name) => ({ name: unescapeHtml(name), isNew: false }))
    return items.map(({ name, isNew }) => ({
      insertion: `#${name} `,
      label: markWords(name, [query]),
      isNew,
    }))
  }
}

const NEW_MEMOS = 10

const LONGEST_LEAD = 8

/** A row has room for some twenty characters: what was searched for must be among them. */
export function fromFirstHit([lead, ...rest]: TextPart[]): TextPart[] {
  if (!lead || lead.isHit || !rest.length || lead.text.length <= LONGEST_LEAD)
    return lead ? [lead, ...rest] : []
  return [{ text: `…${lead.text.slice(-LONGEST_LEAD)}`, isHit: false }, ...rest]
}

async function memoRows(query: string): Promise<SuggestionRow[]> {
  const { memos } = await (query ? DBUtil.queryMemosWithString(query) : DBUtil.getMemos({ limit: NEW_MEMOS }))
  return memos
    .map((memo) => ({ memo, text: plainTextOf(memo.content.replace(memoUrls(), '')) }))
    .filter(({ text }) => text)
    .map(({ memo, text }) => ({
      insertion: `${getMemoUrl(memo.slug)} `,
      label: fromFirstHit(markWords(text, query.split(' '))),
      date: memo.created_at.slice(0, 'YYYY-MM-DD HH:mm'.length),
    }))
}

/** Finds the rows for what is typed behind one sign. */
export const rowsBehind = (kind: Suggestion['kind']): ((query: string) => Promise<SuggestionRow[]>) =>
  kind === 'tag' ? tagRows() : memoRows
