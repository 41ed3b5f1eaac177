import { defineStore } from 'pinia'
import { asTexts, storedValue } from '@web/store'

const SHOWN_KEYWORDS = 5

const keywords = storedValue('keywordsList', asTexts())

/** What the user has searched for. */
export const useSearchStore = defineStore('search', {
  state: () => ({
    /** Newest first, all of them. */
    keywordsList: keywords.read(),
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
      if (keyword) this.setKeywordsList([keyword, ...this.keywordsList.filter((known) => known !== keyword)])
    },
    clearKeywordsList() {
      this.setKeywordsList([])
    },
  },
})
