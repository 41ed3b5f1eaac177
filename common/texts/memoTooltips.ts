/*
 * Gives the tooltips for adding a memo to a floating window and for sorting memos; neither has a
 * slot to fill.
 */
import { defineTexts } from './define'

export default defineTexts('tooltips', {
  join_float: { zh: '加入浮窗', en: 'Floating', 'zh-TW': '加入浮窗' },
  sortMemo: { zh: '笔记排序', en: 'Sort by', 'zh-TW': '筆記排序' },
})
