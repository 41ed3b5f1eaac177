/** What the home page does for the views in it. */
import { eventBus } from '@web/services'
import { useRootStore } from '@web/store'
import { pageRouter } from '../router/pageRouter'
import { openSheet } from '../sheets'
import { queryOfFilters } from './homeAddress'
import { closeSidebar } from './sidebar'

declare module '@web/services/eventBus' {
  interface BusEvents {
    /** The user chose what the memo list shows, the same as before perhaps: it begins anew, at its top. */
    'memo-filter-chosen': void
    /** The memos that are shown go by another name now, their tag's for instance. The list goes on where it stands. */
    'memo-filter-renamed': void
  }
}

interface ShowOptions {
  /** Going back does not lead to what was shown before. */
  replaces?: boolean
  /** The same memos as before, which go by another name now. */
  isSameList?: boolean
  /** Of the view's own, which it reads with `useViewParameter`. Those of the view before are dropped. */
  parameters?: Record<string, string | undefined>
}

/** What the main column shows. Nothing named means all memos. */
export interface MemoChoice extends ShowOptions {
  tag?: string | null
  /** A tag whose row among the pinned tags is to be marked. */
  pinnedTag?: string | null
  /** "image" for memos with pictures, for instance. */
  type?: string
  /** Another main view than the list of memos: "recycle". */
  source?: string
  query?: string
}

/** Shows these memos, whatever was shown before: `showMemos({ tag: 'work' })`, or `showMemos()` for all. */
export function showMemos({ tag, pinnedTag, type, source, query, ...options }: MemoChoice = {}): void {
  const root = useRootStore()
  root.resetFilter()
  root.setSelectedTag(tag ?? null)
  root.setPinnedSelectedTag(pinnedTag ?? null)
  root.setType(type ?? null)
  root.setSelectedSource(source ?? null)
  root.setQuery(query ?? null)
  applyFilters(options)
}

/** Writes a changed filter of the root store into the address, which the list follows. Those that stay still hold. */
export function applyFilters({ replaces, isSameList = false, parameters = {} }: ShowOptions = {}): void {
  const root = useRootStore()
  const router = pageRouter()
  const { query } = router.currentRoute.value
  const leavesSearch = query.source === 'search' && root.selected_source !== 'search'
  if (leavesSearch) {
    root.setQuery(null)
    root.setAdvancedSearchQuery(null)
  }
  void router.push({
    path: '/mine',
    query: { ...queryOfFilters(root, query), ...parameters },
    replace: replaces ?? isSameList,
  })
  closeSidebar()
  eventBus.emit(isSameList ? 'memo-filter-renamed' : 'memo-filter-chosen')
}

/** Drops the filters, from the address too. A list that had none stays scrolled as it is. */
export function leaveFilters(): void {
  const root = useRootStore()
  const router = pageRouter()
  root.resetFilter()
  void router.push({ path: '/mine', query: queryOfFilters(root, router.currentRoute.value.query) })
  closeSidebar()
}

export interface OpenMemoOptions {
  /** Why it opens: for related memos ("zivo"), those it quotes or those quoting it; "detail" for itself. */
  type?: string
  /** At least this high, for whoever lies high itself. */
  zIndex?: number
}

/** Opens a memo over the page: the one way, for every view. */
export function openThread(memoId: string, options: OpenMemoOptions = {}): void {
  if (!memoId) return
  const isThread = options.type === 'detail' && useRootStore().is_mobile
  openSheet(isThread ? 'memo_thread' : 'memo_detail', { memoId, ...options })
}
