import { defineTexts } from './define'

/** What the local service says while it answers a question. */
export default defineTexts('searchService', {
  words: { zh: '查找：{words}', en: 'Looking for: {words}', 'zh-TW': '查找：{words}' },
  tags: { zh: '只看带有 {tags} 的笔记', en: 'Only memos tagged {tags}', 'zh-TW': '只看帶有 {tags} 的筆記' },
  period: {
    zh: '只看 {first} 至 {last} 的笔记',
    en: 'Only memos from {first} to {last}',
    'zh-TW': '只看 {first} 至 {last} 的筆記',
  },
  compared: {
    zh: '已查看 {total} 条笔记',
    en: 'Memos looked through: {total}',
    'zh-TW': '已查看 {total} 條筆記',
  },
  found: {
    zh: '找到 {total} 条笔记（模拟：按词语匹配）',
    en: 'Memos found: {total} (simulated: matched by words)',
    'zh-TW': '找到 {total} 條筆記（模擬：按詞語匹配）',
  },
  question: {
    zh: '关于 #{tag} 我写过什么？',
    en: 'What did I write about #{tag} ?',
    'zh-TW': '關於 #{tag} 我寫過什麼？',
  },
})
