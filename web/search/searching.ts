/**
 * A search stands in the address: its text in `query`, its filters in `filter`, and `tab` for AI search. The results
 * show what the address says, so a reload, back and forward need nothing of their own.
 */
import { computed } from 'vue'
import { useRoute } from 'vue-router'
import { parseJson } from '@common/checks'
import { eventTracker } from '@web/services'
import { passAiGate } from '@web/shell/ai'
import { showMemos, useViewParameter } from '@web/shell/home'
import type { AdvancedSearchQuery } from '@web/store'
import { hasFilters, readSearchQuery } from './filter/searchQuery'
import { useSearchStore } from './searchStore'

export type SearchMode = 'memo' | 'rarode'

const showSearch = (text: string, parameters: { tab?: string; filter?: string }): void =>
  showMemos({ source: 'search', query: text || undefined, parameters })

/**
 * Searches for a text alone. AI search needs a question, and the user's consent. `source` tells which control of the
 * results page asked.
 */
export async function searchFor(
  keyword: string,
  mode: SearchMode,
  source?: 'tab' | 'empty_result',
): Promise<void> {
  const text = keyword.trim()
  const isAi = mode === 'rarode' && text !== ''
  if (isAi && !(await passAiGate())) return
  if (source) eventTracker.track('search_tab_switch', isAi ? { tab: 'ai_search', source } : { tab: 'all' })
  useSearchStore().addKeywordsList(text)
  showSearch(text, { tab: isAi ? 'rarode' : undefined })
}

export function searchWith(query: AdvancedSearchQuery): void {
  const filter = hasFilters(query) ? JSON.stringify({ ...query, keyword: undefined }) : undefined
  showSearch(query.keyword, { filter })
}

export function showThatYearToday(): void {
  eventTracker.track('search_quick', { type: 'thatYearToday' })
  showMemos({ type: 'that_year_today' })
}

export function useSearchAddress() {
  const route = useRoute()
  const [query, filter] = [useViewParameter('query'), useViewParameter('filter')]
  const text = computed(() => query.value?.trim() ?? '')
  return {
    /** False for a moment as the results come and go: the address follows the choice of a view. */
    isCurrent: computed(() => route.query.source === 'search'),
    text,
    filters: computed(() => ({ ...readSearchQuery(parseJson(filter.value)), keyword: text.value })),
    tab: useViewParameter('tab'),
  }
}
