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
  }
}

interface ShowOptions {
  replaces?: boolean
  parameters?: Record<string, string | undefined>
}

/**
 * Shows what the filters of the root store ask for. Set them first:
 *
 *     root.resetFilter()
 *     root.setSelectedTag(tag)
 *     clickTag()
 *
 * With `replaces`, going back does not lead to what was shown before: a tag, say, that has another name now.
 * `parameters` are the view's own, which it reads with `useViewParameter`. Those of the view before are dropped.
 */
export function clickTag({ replaces = false, parameters = {} }: ShowOptions = {}): void {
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
    replace: replaces,
  })
  closeSidebar()
  eventBus.emit('memo-filter-chosen')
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
  /** The memo comes from the service, not from the local database. */
  httpDirect?: boolean
  /** At least this high, for whoever lies high itself. */
  zIndex?: number
}

/** Opens a memo over the page. */
export function openThread(memoId: string, options: OpenMemoOptions = {}): void {
  if (!memoId) return
  const isThread = options.type === 'detail' && useRootStore().is_mobile
  openSheet(isThread ? 'memo_thread' : 'memo_detail', { memoId, ...options })
}
