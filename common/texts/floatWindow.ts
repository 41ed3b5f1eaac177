import { defineTexts } from './define'

/** The header of the small windows: quick note, pinned memo, agent. */
export default defineTexts('floatWindow', {
  newNote: { zh: '新建', en: 'New', 'zh-TW': '新建' },
  pin: { zh: '置顶窗口', en: 'Keep window on top', 'zh-TW': '置頂視窗' },
  unpin: { zh: '取消置顶', en: 'Unpin window', 'zh-TW': '取消置頂' },
  locked: { zh: 'kovra 已锁定', en: 'kovra is locked', 'zh-TW': 'kovra 已鎖定' },
  close: { zh: '关闭', en: 'Close', 'zh-TW': '關閉' },
  syncing: { zh: '同步中', en: 'Syncing', 'zh-TW': '同步中' },
  synced: { zh: '已同步', en: 'Synced', 'zh-TW': '已同步' },
  unsaved: { zh: '未同步', en: 'Not synced', 'zh-TW': '未同步' },
  retry: { zh: '重试', en: 'Retry', 'zh-TW': '重試' },
})
