import { defineTexts } from './define'

/** The window of a pinned memo, and the host's question when it is closed during an edit. */
export default defineTexts('floatWindow', {
  // Below the icon that these windows have in GNOME.
  pinnedMemos: { zh: 'kovra 置顶笔记', en: 'Pinned memos of kovra', 'zh-TW': 'kovra 釘選筆記' },
  openInApp: { zh: '在应用内打开', en: 'Open in app', 'zh-TW': '在應用程式內打開' },
  unreadable: {
    zh: '暂时无法读取这条笔记',
    en: 'This memo cannot be loaded right now',
    'zh-TW': '暫時無法讀取這則筆記',
  },
  unsavedCloseMessage: {
    zh: '要保存对这条笔记的修改吗？',
    en: 'Save changes to this memo?',
    'zh-TW': '要儲存對這則筆記的修改嗎？',
  },
  unsavedCloseDetail: {
    zh: '不保存的话，这次的修改会丢失。',
    en: "Your changes will be lost if you don't save them.",
    'zh-TW': '不儲存的話，這次的修改會遺失。',
  },
  saveAndClose: { zh: '保存', en: 'Save', 'zh-TW': '儲存' },
  discardChanges: { zh: '不保存', en: "Don't Save", 'zh-TW': '不儲存' },
  cancel: { zh: '取消', en: 'Cancel', 'zh-TW': '取消' },
})
