/*
 * Tells Firefox users why memos can't be saved and names two ways out; the full message sits in
 * `title`, with only a button beside it.
 */
import { defineTexts } from './define'

export default defineTexts('login', {
  firefox_hint: {
    title: {
      zh: 'Firefox 当前不允许网页保存数据，笔记无法存储。请退出隐私窗口，或在隐私设置中允许记录历史，然后重新打开。',
      en: 'Firefox does not let this page store data, so memos cannot be saved. Leave the private window, or let Firefox remember history in its privacy settings, and open the page again.',
      'zh-TW':
        'Firefox 目前不允許網頁儲存資料，筆記無法儲存。請離開隱私視窗，或在隱私設定中允許記錄歷史，然後重新打開。',
    },
    confirm: { zh: '知道了', en: 'Got it', 'zh-TW': '知道了' },
  },
})
