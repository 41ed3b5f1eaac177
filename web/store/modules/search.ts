import { defineStore } from 'pinia'
import { asTexts, storedValue } from '../pageStorage'

/** How the advanced filter panel narrows a list. */
export interface AdvancedSearchQuery {
  /** Two days "YYYY-MM-DD", or none. */
  date: string[]
  datePreset: 'thisMonth' | 'lastMonth' | '7days' | '30days' | 'custom' | null
  contain: 'all' | 'contain' | 'notContain' | 'noTag'
  other: ('image' | 'video' | 'link' | 'record')[]
  memoFrom: ('ai' | 'api' | 'paste')[]
  /** The first of `tags`, or empty. */
  tag: string
  tags: string[]
  keyword: string
}

const SHOWN_KEYWORDS = 5

const keywords = storedValue('keywordsList', asTexts())

export const useSearchStore = defineStore('search', {
  state: () => ({
    /** Newest first, all of them. */
    keywordsList: keywords.read(),
    /** A slot for a query in preparation; the one in force is the root's `advancedSearchQuery`. */
    advancedSearchCondition: null as AdvancedSearchQuery | null,
  }),
  getters: {
    recentKeywords: (state) => state.keywordsList.slice(0, SHOWN_KEYWORDS),
  },
  actions: {
    setKeywordsList(list: string[]) {
      this.keywordsList = list
      keywords.write(list)
    },
    addKeywordsList(keyword: string) {
      if (!keyword) return
      const others = [...this.keywordsList]
      const known = others.indexOf(keyword.trim())
      if (known >= 0) others.splice(known, 1)
      this.setKeywordsList([keyword, ...others])
    },
    clearKeywordsList() {
      this.setKeywordsList([])
    },
    setAdvancedSearchCondition(query: AdvancedSearchQuery) {
      this.advancedSearchCondition = query
    },
    clearAdvancedSearchCondition() {
      this.advancedSearchCondition = null
    },
  },
})
