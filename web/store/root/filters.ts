import { computed } from 'vue'
import { unescapeHtml } from '@web/services/text'
import { useMemoListStore } from '../modules/memoList'
import { fieldSetter } from '../fieldSetter'
import { keep, type AdvancedSearchQuery, type RootState } from './state'

/** What the memo list of the home page is narrowed to. */
export function filtersPart(state: RootState) {
  const set = fieldSetter(state)
  const setAdvancedSearchQuery = (query: AdvancedSearchQuery | null) =>
    keep(state, 'advancedSearchQuery', query)

  // Tags on cards are written as in the memo: "R&amp;D". Here and in the address they read "R&D".
  const setTag = (field: 'selected_tag' | 'pinned_selected_tag') => (path: string | null) =>
    void (state[field] = path && unescapeHtml(path))

  return {
    /** The tag in force, wherever in the sidebar it was chosen. */
    chosenTag: computed(() => state.selected_tag || state.pinned_selected_tag || null),

    setSelectedTag: setTag('selected_tag'),
    setPinnedSelectedTag: setTag('pinned_selected_tag'),
    setSelectedSource: set('selected_source'),
    setStartDate: set('start_date'),
    setEndDate: set('end_date'),
    setType: set('type'),
    setQuery: set('query'),
    setAdvancedSearchQuery,

    resetFilter() {
      state.start_date = null
      state.end_date = null
      state.selected_source = null
      state.pinned_selected_tag = null
      state.selected_tag = null
      state.type = null
      state.query = null
      setAdvancedSearchQuery(null)
      useMemoListStore().setMemoFromFilter(null)
    },
  }
}
