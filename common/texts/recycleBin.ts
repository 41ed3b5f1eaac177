/*
 * Texts for the recycle bin in three languages: the notice on automatic deletion, the confirmation
 * for emptying it, and the cases where it is empty or the device is offline.
 */
import { defineTexts } from './define'

/**
 * The 30 days in tipMsg are plain text and also appear in confirmDelete of multiSelect.ts, so
 * change both together. {count} in clearConfirm is the number of memos to be deleted for good.
 */
export default defineTexts('pages', {
  Recycl: {
    tipMsg: {
      zh: '在回收站中超过 30 天的笔记将会自动删除',
      en: 'MEMO will be permanently deleted after 30 days in trash.',
      'zh-TW': '在回收站中超過 30 天的筆記將會自動刪除',
    },
    clear: { zh: '清空回收站', en: 'Empty trash', 'zh-TW': '清空回收站' },
    clearTitle: { zh: '清空回收站', en: 'Empty trash', 'zh-TW': '清空回收站' },
    clearConfirm: {
      zh: '这将永久删除回收站中的 {count} 条笔记，且之后无法恢复',
      en: "This will permanently delete {count} memos from the trash and they can't be recovered later.",
      'zh-TW': '這將永久刪除回收站中的 {count} 條筆記，且之後無法恢復',
    },
    confirm: { zh: '确定清空', en: 'Delete', 'zh-TW': '確定清空' },
    cancel: { zh: '取消', en: 'Cancel', 'zh-TW': '取消' },
    noMemo: {
      zh: '当前回收站没有可清除的内容',
      en: 'There is currently nothing to purge in the trash',
      'zh-TW': '當前回收站沒有可清除的內容',
    },
    clearOffline: {
      zh: '清空回收站需要联网，请连接网络后重试',
      en: 'Clearing the trash requires an internet connection. Please try again when online.',
      'zh-TW': '清空回收站需要連網，請連接網路後重試',
    },
  },
})
