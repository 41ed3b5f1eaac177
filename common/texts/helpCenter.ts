/*
 * Contains the wording of the help center, from greeting and search to the question under a
 * document, and the heading and button of the notification page. Readers who answer that a
 * document didn't help are offered a dialog that leads on to sending feedback, so help and
 * feedback connect there.
 */
import { defineTexts } from './define'

/**
 * `empty` is for when there are no documents at all, `search.noResults` for a search that finds
 * none, and the advice differs: send a question, or try another word. The minimum of two letters
 * is part of `noResultsDesc` in each language, so it has to agree with the limit the search
 * applies. `unsolvedDialog.submit` repeats the label of `feedback.button`; keep both the same.
 */
export default defineTexts('components', {
  sheetPages: {
    helpCenter: {
      title: { zh: '帮助中心', en: 'Help center', 'zh-TW': '說明中心' },
      greeting: {
        zh: '你好，需要什么帮助？',
        en: 'Hello, how can we help?',
        'zh-TW': '你好，需要什麼協助？',
      },
      subtitle: {
        zh: '搜索或浏览下面的文档',
        en: 'Search, or browse the documents below',
        'zh-TW': '搜尋或瀏覽下面的文件',
      },
      loading: { zh: '加载中…', en: 'Loading…', 'zh-TW': '載入中…' },
      searchInput: {
        placeholder: { zh: '搜索问题', en: 'Search for help', 'zh-TW': '搜尋問題' },
      },
      search: {
        title: { zh: '搜索帮助', en: 'Search help', 'zh-TW': '搜尋說明' },
        noResults: { zh: '没有找到相关文档', en: 'Nothing found', 'zh-TW': '沒有找到相關文件' },
        noResultsDesc: {
          zh: '换个关键词试试，至少两个字',
          en: 'Try another word, of at least two letters',
          'zh-TW': '換個關鍵字試試，至少兩個字',
        },
      },
      empty: {
        title: { zh: '暂无文档', en: 'No documents yet', 'zh-TW': '暫無文件' },
        description: {
          zh: '有问题可以直接提交反馈',
          en: 'You can send us your question',
          'zh-TW': '有問題可以直接提交回饋',
        },
      },
      feedback: {
        button: { zh: '提交反馈', en: 'Send feedback', 'zh-TW': '提交回饋' },
        question: {
          zh: '这篇文档解决了你的问题吗？',
          en: 'Did this solve your problem?',
          'zh-TW': '這篇文件解決了你的問題嗎？',
        },
        solved: { zh: '已解决', en: 'Solved', 'zh-TW': '已解決' },
        unsolved: { zh: '未解决', en: 'Not solved', 'zh-TW': '未解決' },
        thankYou: { zh: '感谢你的反馈', en: 'Thank you for telling us', 'zh-TW': '感謝你的回饋' },
        unsolvedDialog: {
          title: { zh: '问题还没解决？', en: 'Still stuck?', 'zh-TW': '問題還沒解決？' },
          description: {
            zh: '你可以提交一条反馈，详细描述遇到的问题。',
            en: 'You can send feedback and describe the problem.',
            'zh-TW': '你可以提交一則回饋，詳細描述遇到的問題。',
          },
          cancel: { zh: '暂时不用', en: 'Not now', 'zh-TW': '暫時不用' },
          submit: { zh: '提交反馈', en: 'Send feedback', 'zh-TW': '提交回饋' },
        },
      },
    },
    notice: {
      title: { zh: '消息通知', en: 'Message notification', 'zh-TW': '消息通知' },
      rightButton: { zh: '全部已读', en: 'All read', 'zh-TW': '全部已讀' },
    },
  },
})
