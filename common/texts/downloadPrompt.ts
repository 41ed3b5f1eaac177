/*
 * Suggests the desktop app. The link's words are kept apart from the sentence before them, so they
 * can be made clickable on their own.
 */
import { defineTexts } from './define'

export default defineTexts('components', {
  download: {
    title: { zh: '试试桌面客户端？', en: 'Try Desktop?', 'zh-TW': '試試桌面用戶端？' },
    body: {
      content: {
        zh: '一个快捷键随时记录，还能把笔记钉在桌面上。',
        en: 'Write from anywhere with one shortcut, and pin memos to your desktop.',
        'zh-TW': '一個快速鍵隨時記錄，還能把筆記釘在桌面上。',
      },
      btn: { zh: '点此下载', en: 'Download here.', 'zh-TW': '點此下載' },
    },
  },
})
