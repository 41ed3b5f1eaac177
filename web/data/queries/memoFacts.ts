/**
 * What lists and statistics ask about a memo, without the memo. The index keeps these for all memos;
 * filters and orders work on them alone, wherever they come from.
 */
import { withoutMarkup } from '@common/memos/markup'
import { contentsOf, type MemoContents } from '../memoTypes'
import type { MemoRecord } from '../records'
import { markOf } from './reading'

export interface MemoFacts extends MemoContents {
  id: number
  slug: string
  /** Unix seconds, as the next two. */
  created: number
  edited: number
  source: string | undefined
  memoFrom: string
  hasContent: boolean
  /** See `markOf`. */
  mark: number
  /** Length of the content without its markup, as statistics count it: with entities as they are written. */
  length: number
  files: number
}

export function factsOf(memo: MemoRecord): MemoFacts {
  const text = withoutMarkup(memo.content)
  return {
    id: memo.id ?? 0,
    slug: memo.slug,
    created: memo.created_at_long,
    edited: memo.local_updated_at_long ?? memo.updated_at_long ?? memo.created_at_long,
    source: memo.source,
    memoFrom: (memo.memo_from ?? 'human').toLowerCase(),
    ...contentsOf(memo),
    hasContent: !!memo.content,
    mark: markOf(text),
    length: text.length,
    files: memo.files?.length ?? 0,
  }
}
