/**
 * What lists and statistics ask about a memo, without the memo. The index keeps these for all memos;
 * filters and orders work on them alone, wherever they come from.
 */
import { isImage, isRecording, isVideo } from '../counts/memoKinds'
import type { MemoRecord } from '../records'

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
  /** Length of the content without its markup. */
  length: number
  files: number
  images: number
  links: number
  hasRecording: boolean
  hasVideo: boolean
}

/** A number that is mostly different for different texts. It takes far less room than they do. */
export function markOf(text: string): number {
  let sum = 0
  for (let index = 0; index < text.length; index++) sum = (Math.imul(31, sum) + text.charCodeAt(index)) | 0
  return sum & 0x3fffffff
}

const MARKUP = /<[^>]+>/g

/** The number of characters that statistics count: entities count as they are written. */
const getMemoContentLength = (memo: Pick<MemoRecord, 'content'>): number =>
  memo.content ? memo.content.replace(MARKUP, '').length : 0

export function factsOf(memo: MemoRecord): MemoFacts {
  const files = memo.files ?? []
  return {
    id: memo.id ?? 0,
    slug: memo.slug,
    created: memo.created_at_long,
    edited: memo.local_updated_at_long ?? memo.updated_at_long ?? memo.created_at_long,
    source: memo.source,
    memoFrom: (memo.memo_from ?? 'human').toLowerCase(),
    tags: memo.tags ?? [],
    hasContent: !!memo.content,
    mark: markOf(memo.content ?? ''),
    length: getMemoContentLength(memo),
    files: files.length,
    images: files.filter(isImage).length,
    links: memo.links?.length ?? 0,
    hasRecording: files.some(isRecording),
    hasVideo: files.some(isVideo),
  }
}
