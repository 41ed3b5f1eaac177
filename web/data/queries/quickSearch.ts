import { escapeText, withoutMarkup } from '@common/memos/markup'
import type { DataContext } from '../context'
import type { MemoRecord } from '../records'
import { smallLetters } from './searchText'

/** A list that opens below the cursor shows no more, and 100,000 hits would take seconds to read. */
const MOST_HITS = 200

/** Text before the first hit. */
const LEAD = 30

/** The newest live memos that hold every word of the query. Their content is cut to plain text near the hit. */
export async function queryMemosWithString(
  { database, search }: DataContext,
  query: string,
): Promise<{ memos: MemoRecord[] }> {
  const { ids } = await search.find({ search: query, limit: MOST_HITS, isPartEnough: true })
  const memos = await database.memos.bulkGet(ids)
  return {
    memos: memos.flatMap((memo) =>
      memo?.content ? { ...memo, content: excerpt(memo.content, query.trim()) } : [],
    ),
  }
}

/** Entities stay as they are: views show the excerpt as HTML or decode it. */
export function excerpt(content: string, phrase: string): string {
  const text = withoutMarkup(content.replace(/<\/?p>/g, ' ')).normalize()
  const searched = smallLetters(text)
  const position = Math.max(
    ...[phrase, escapeText(phrase)].map((form) => searched.indexOf(smallLetters(form))),
  )
  return position > LEAD ? `...${text.slice(cutBefore(text, position - LEAD))}` : text
}

/** The place itself, or a little before it where a character or an entity would be cut in two. */
function cutBefore(text: string, place: number): number {
  const cut = /(?:&[a-z\d#]{1,7}|[\uD800-\uDBFF])$/i.exec(text.slice(Math.max(place - 8, 0), place))
  return place - (cut?.[0].length ?? 0)
}
