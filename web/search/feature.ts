import type { MemoFilter } from '@web/data'
import { defineFeature } from '@web/shell/features'

declare module '@web/shell/features' {
  interface Menus {
    /** In the top line of the search results; told the filter in force. */
    'search-results': MemoFilter
    /** Beside the result of an AI search. */
    'ai-search-results': { slugs: readonly string[] }
  }
}

export default defineFeature({
  places: { 'home.header': { load: () => import('./box/HomeSearch.vue') } },
  mainViews: { search: () => import('./results/SearchPage.vue'), rarode: () => import('./ai/Rarode.vue') },
})
