/** What a memo card takes from the list or view that holds it, and what it tells there. */
import type { MemoRecord } from '@web/data'

export interface MemoCardProps {
  memo?: MemoRecord
  /** Search words, marked in the text; the first hit stays visible in a folded card. */
  highlightWord?: string
  /** The memo is shown by itself already. */
  menuThreadHidden?: boolean
  menuDeleteHidden?: boolean
  /** Leaves out the memos that this one links to, and those linking to it. */
  backlinkHidden?: boolean
  /** In the recycle bin. */
  isRecycled?: boolean
  /** In the view of one memo. */
  isThread?: boolean
  /** The card is one line: among several pinned ones, or while its list is put in order by hand. */
  isSort?: boolean
  /** In the daily review: it never folds, and says how old it is. */
  isReview?: boolean
  /** Proposed as related to the memo of a view. */
  isRecommended?: boolean
  similarity?: number
  /** The order of the list, "sortedEditTimesDesc" for instance: decides which time the card shows. */
  sortCondition?: string
  isMultiSelect?: boolean
  defaultExpanded?: boolean
  /** The memo was opened to hear its recording. */
  isPlayAudio?: boolean
  /** In a window of its own: one click begins an edit, and what leads elsewhere opens in the main window. */
  isInPinWindow?: boolean
}

/** Why a memo is opened: for its related memos, those it quotes, those quoting it, or on a narrow page. */
export type ThreadView = 'zivo' | 'quote' | 'quoted' | 'detail' | ''

export type MemoCardEvents = {
  'open-thread': [slug: string, view: ThreadView]
  /** Deleted, deleted for good or restored: the list drops the card. */
  'memo-removed': [memo: MemoRecord]
  'memo-pinned': [memo: MemoRecord]
  /** Of a memo that lost its pin to another one only these fields are known. */
  'memo-unpinned': [memo: Pick<MemoRecord, 'slug' | 'pin'>]
  /** Only in a window of its own: an edit is stored. */
  'memo-updated': [memo: MemoRecord]
  'memo-editing': [isEditing: boolean]
  'tag-clicked': [path: string]
  /** Whether the editor holds unsaved changes. */
  'draft-change': [hasDraft: boolean]
  'mark-as-related': [memo: MemoRecord]
  'mark-as-not-related': [memo: MemoRecord]
}
