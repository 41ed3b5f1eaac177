import { defineTexts } from './define'

/** What an empty search box offers. */
export default defineTexts('memo_list', {
  search: {
    quick: {
      title: { zh: '快捷搜索', en: 'Quick Search', 'zh-TW': '快捷搜尋' },
    },
    recent: {
      title: { zh: '最近搜索', en: 'Recent Searches', 'zh-TW': '最近搜尋' },
    },
  },
  filter: {
    lastYearToday: { zh: '那年今日', en: 'Today in history', 'zh-TW': '那年今日' },
  },
})
