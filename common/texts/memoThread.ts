/*
 * Words a memo's thread view: the detail label and the heading that counts the memos linking to
 * it.
 */
import { defineTexts } from './define'

/**
 * {backlinked_count} counts incoming links, not the ones this memo makes: 3 gives "3 memos are
 * linked here". The slot's name must match the value passed in.
 */
export default defineTexts('thread', {
  detail: { zh: '详情', en: 'Detail', 'zh-TW': '詳情' },
  backlinked_title: {
    zh: '被 {backlinked_count} 条笔记引用',
    en: '{backlinked_count} memos are linked here',
    'zh-TW': '被 {backlinked_count} 條筆記引用',
  },
})
