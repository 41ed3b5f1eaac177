import { onMounted, onScopeDispose, watch } from 'vue'
import { useRouter, type LocationQuery } from 'vue-router'
import { eventBus } from '@web/services'
import { useRootStore } from '@web/store'
import { hasPageBeenOpen, isPageLocked } from '../lock'
import { onHistoryStep } from '../router/historySteps'
import { openSheet } from '../sheets'
import { filtersOfQuery, settledQuery } from './homeAddress'
import { openThread } from './homeCommands'
import { isSheetSource, openSourceSheet } from './sources'

/**
 * Lets the address of the home page say what it shows: at its start, and again when the user goes back to an
 * earlier one. In the other direction `applyFilters` writes what was chosen into the address.
 */
export function useHomeAddress(): void {
  const router = useRouter()
  const root = useRootStore()
  const { query } = router.currentRoute.value

  function showFilters(named: LocationQuery) {
    root.resetFilter()
    root.$patch(filtersOfQuery(named))
  }

  showFilters(query)
  function openNamed() {
    const { memo_id } = query
    // Only accounts from the time when it was offered have the sync to Notion.
    const source = query.source === 'notion_sync' && !root.isBefore20240301 ? undefined : query.source
    if (typeof memo_id === 'string') openThread(memo_id, { type: root.is_mobile ? 'detail' : 'zivo' })
    else if ('s' in query) openSheet('random_walk')
    // The help centre has an address of its own.
    else if (source !== 'help_center') openSourceSheet(source)
    // A sheet keeps its address until it closes.
    if (!memo_id && !isSheetSource(source)) void router.replace({ query: settledQuery(root, query) })
  }
  // Sheets need their host, which is there once the page is, and unlocked.
  onMounted(() => {
    if (hasPageBeenOpen()) openNamed()
    else watch(hasPageBeenOpen, openNamed, { once: true, flush: 'post' })
  })

  // The help centre has steps of the history of its own, to which the user can return.
  watch(
    () => router.currentRoute.value.name === 'mine' && router.currentRoute.value.query.source,
    (source) => source === 'feedback' && openSourceSheet(source),
  )

  onScopeDispose(
    onHistoryStep(router.options.history, (to) => {
      const route = router.resolve(to)
      if (route.name !== 'mine' || isPageLocked()) return
      showFilters(route.query)
      eventBus.emit('memo-filter-chosen')
    }),
  )
}
