/*
 * Names the memo list's header and its renaming hint.
 */
import { defineTexts } from './define'

export default defineTexts('pages', {
  memoList: {
    nav: {
      home: { zh: '全部笔记', en: 'All memos', 'zh-TW': '全部筆記' },
      rename: { zh: '点击重命名', en: 'Rename', 'zh-TW': '點擊重命名' },
    },
  },
})
