/**
 * What lists and statistics ask about a memo, without the memo. The index keeps these for all memos;
 * filters and orders work on them alone, wherever they come from.
 */
import { withoutMarkup } from '@common/memos/markup'
import { isImage, isRecording, isVideo } from '../counts/memoKinds'
import type { MemoRecord } from '../records'
import { markOf } from './reading'

export interface MemoFacts {
  id: number
  slug: string
  /** Unix seconds, as the next two. */
  created: number
  edited: number
  source: string | undefined
  memoFrom: string
  tags: readonly string[]
  hasContent: boolean
  /** See `markOf`. */
  mark: number
  /** Length of the content without its markup, as statistics count it: with entities as they are written. */
  length: number
  files: number
  images: number
  links: number
  hasRecording: boolean
  hasVideo: boolean
}

export function factsOf(memo: MemoRecord): MemoFacts {
  const files = memo.files ?? []
  const text = withoutMarkup(memo.content)
  return {
    id: memo.id ?? 0,
    slug: memo.slug,
    created: memo.created_at_long,
    edited: memo.local_updated_at_long ?? memo.updated_at_long ?? memo.created_at_long,
    source: memo.source,
    memoFrom: (memo.memo_from ?? 'human').toLowerCase(),
    tags: memo.tags ?? [],
    hasContent: !!memo.content,
    mark: markOf(text),
    length: text.length,
    files: files.length,
    images: files.filter(isImage).length,
    links: memo.links?.length ?? 0,
    hasRecording: files.some(isRecording),
    hasVideo: files.some(isVideo),
  }
}
