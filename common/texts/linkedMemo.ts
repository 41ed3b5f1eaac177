/*
 * Provides the label that introduces a linked memo, as an addition to the 'memo_list' texts.
 */
import { defineTexts } from './define'

/**
 * The memo list texts use the same 'memo_list' name, so add_linked_memo must stay unused there.
 * The colon belongs to the text, full-width in Chinese and with no space after it in English.
 */
export default defineTexts('memo_list', {
  add_linked_memo: { zh: '关联自：', en: 'Linked:', 'zh-TW': '關聯自：' },
})
