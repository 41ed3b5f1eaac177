/*
 * Texts for putting pinned memos in order by dragging, including loading and a failed save.
 */
import { defineTexts } from './define'

/**
 * The failed text asks for another try, since the order wasn't stored.
 */
export default defineTexts('foldMemoList', {
  detail: {
    title: { zh: '置顶笔记', en: 'Pin MEMO', 'zh-TW': '置頂筆記' },
    btn: { zh: '确认', en: 'Confirm', 'zh-TW': '確認' },
    tip: { zh: '拖动笔记进行手动排序', en: 'Drag MEMO for manual sorting', 'zh-TW': '拖動筆記進行手動排序' },
    loading: { zh: '加载中...', en: 'Loading...', 'zh-TW': '加載中...' },
    failed: {
      zh: '排序未能保存，请稍后重试',
      en: 'Could not save the order. Please try again.',
      'zh-TW': '排序未能儲存，請稍後重試',
    },
  },
})
