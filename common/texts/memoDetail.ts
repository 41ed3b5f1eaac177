/*
 * Words the detail view of a single memo: its tabs of related and quoting memos, its menu, and the
 * results of marking a memo as related or not. The texts are static and registered under
 * 'memoDetail'. Failures to load the memo itself and failures to find related ones have separate
 * messages, so one part can fail without the other being blamed.
 */
import { defineTexts } from './define'

/**
 * similarity includes the percent sign, so {percent} takes a number out of 100: 87 gives "87%
 * related", while a fraction would read "0.87% related". In tab, refer and quoted are the two
 * directions of a quotation, memos this one quotes and memos that quote it. relatedAfterSync is no
 * error: it explains that related memos appear only once the memo is synced, whereas relatedFailed
 * reports a request that did not work.
 */
export default defineTexts('memoDetail', {
  insight: { zh: 'AI 洞察', en: 'AI Insights', 'zh-TW': 'AI 洞察' },
  editing: { zh: '正在编辑中，请先保存', en: 'Editing, please post first', 'zh-TW': '正在編輯中，請先儲存' },
  tab: {
    recommend: { zh: '相关笔记', en: 'Relevant MEMOs', 'zh-TW': '相關筆記' },
    refer: { zh: '引用', en: 'Quote', 'zh-TW': '引用' },
    quoted: { zh: '被引用', en: 'Quoted', 'zh-TW': '被引用' },
  },
  menu: {
    hideSameTag: { zh: '隐藏相同标签的笔记', en: 'Hide same tag memos', 'zh-TW': '隱藏相同標籤的筆記' },
    defaultExpand: { zh: '默认展开笔记', en: 'Expand memos by default', 'zh-TW': '預設展開筆記' },
  },
  markAsNotRelatedSuccess: {
    zh: '已标记为不相关',
    en: 'This note has been marked as unrelated',
    'zh-TW': '已標記為不相關',
  },
  markAsRelatedSuccess: { zh: '引用成功', en: 'Quote successfully', 'zh-TW': '引用成功' },
  markAsRelatedFailed: {
    zh: '引用失败，请稍后再试',
    en: 'Could not quote it. Please try again later.',
    'zh-TW': '引用失敗，請稍後再試',
  },
  similarity: { zh: '{percent}% 相关度', en: '{percent}% related', 'zh-TW': '{percent}% 相關度' },
  share: { zh: '分享', en: 'Share', 'zh-TW': '分享' },
  loadFailed: {
    zh: '暂时无法加载这条笔记',
    en: 'This memo could not be loaded',
    'zh-TW': '暫時無法載入這則筆記',
  },
  relatedFailed: {
    zh: '暂时无法获取相关笔记',
    en: 'Relevant MEMOs could not be loaded',
    'zh-TW': '暫時無法取得相關筆記',
  },
  relatedAfterSync: {
    zh: '这条笔记同步后，才能找到相关笔记',
    en: 'Relevant MEMOs appear once this memo is synced',
    'zh-TW': '這則筆記同步後，才能找到相關筆記',
  },
})
