/*
 * Labels the floating window of collected memos and its actions, including the notice after
 * clearing, which offers to undo it. The results of copying come from copiedMemos.ts, which adds
 * to the same group.
 */
import { defineTexts } from './define'

/**
 * For floatAction.count, a count of 1 gives "1 Memo" and 0 gives "0 Memos".
 */
export default defineTexts('memo', {
  noContent: { zh: '无内容', en: 'No content', 'zh-TW': '無內容' },
  floatAction: {
    name: { zh: '浮窗', en: 'Floating memos', 'zh-TW': '浮窗' },
    remove: { zh: '移出浮窗', en: 'Take it out', 'zh-TW': '移出浮窗' },
    count: { zh: '{count} 条笔记', en: '{count} Memo | {count} Memos', 'zh-TW': '{count} 條筆記' },
    askAgent: { zh: '问 Agent', en: 'Ask Agent', 'zh-TW': '問 Agent' },
    copyAll: { zh: '复制全部', en: 'Copy all', 'zh-TW': '複製全部' },
    clear: { zh: '清空', en: 'Clear', 'zh-TW': '清空' },
    clearConfirm: {
      zh: '已清空浮窗中的 {count} 条笔记',
      en: '{count} memos in the floating window have been cleared',
      'zh-TW': '已清空浮窗中的 {count} 條筆記',
    },
    clearConfirmAction: { zh: '撤销', en: 'Revoke', 'zh-TW': '撤銷' },
  },
})
