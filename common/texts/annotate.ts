/*
 * Covers annotating a memo, the detail panel and the full-screen editor. English says "Annotation"
 * for both 批注 and 引用, which differ in Chinese.
 */
import { defineTexts } from './define'

export default defineTexts('components', {
  Memo: { add_linked_memo: { zh: '批注', en: 'Annotation', 'zh-TW': '批註' } },
  annotate: {
    title: { zh: '引用', en: 'Annotation', 'zh-TW': '引用' },
    panelTitle: { zh: '详情', en: 'Detail', 'zh-TW': '詳情' },
  },
  FullscreenEditor: {
    title: { zh: '编辑笔记', en: 'Edit MEMOs', 'zh-TW': '編輯筆記' },
    open: { zh: '全屏编辑', en: 'Edit in full screen', 'zh-TW': '全螢幕編輯' },
  },
})
