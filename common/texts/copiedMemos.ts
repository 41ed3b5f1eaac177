/*
 * Reports how copying the whole floating window went; it merges into floatAction from basket.ts.
 */
import { defineTexts } from './define'

export default defineTexts('memo', {
  floatAction: {
    copySuccess: {
      zh: '已复制全部 {count} 条笔记',
      en: 'All {count} memos copied',
      'zh-TW': '已複製全部 {count} 條筆記',
    },
    copyError: { zh: '复制失败', en: 'Copy failed', 'zh-TW': '複製失敗' },
  },
})
