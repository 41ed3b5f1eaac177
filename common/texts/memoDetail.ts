import { defineTexts } from './define'

export default defineTexts('memoDetail', {
  title: { zh: '笔记', en: 'Memo', 'zh-TW': '筆記' },
  insight: { zh: 'AI 洞察', en: 'AI Insights', 'zh-TW': 'AI 洞察' },
  quotes: { zh: '引用的笔记', en: 'Quotes', 'zh-TW': '引用的筆記' },
  quotedBy: { zh: '引用它的笔记', en: 'Quoted by', 'zh-TW': '引用它的筆記' },
})
