/*
 * One waiting message for while all memos are being fetched.
 */
import { defineTexts } from './define'

export default defineTexts('memo_list', {
  sync_tip: {
    zh: '正在获取你的全部笔记，请稍候',
    en: 'Fetching all your memos',
    'zh-TW': '正在取得你的全部筆記，請稍候',
  },
})
