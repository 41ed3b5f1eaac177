import { defineTexts } from './define'

/** The results of a search, and AI search. */
export default defineTexts('page', {
  searchDetail: {
    title: { zh: '搜索', en: 'Search', 'zh-TW': '搜尋' },
    tabs: {
      aiSearch: { zh: 'AI 搜索', en: 'AI Search', 'zh-TW': 'AI 搜尋' },
    },
  },
  search: {
    state: {
      failed: { zh: '无法读取笔记', en: 'The memos could not be read.', 'zh-TW': '無法讀取筆記' },
      empty: {
        title: { zh: '没有找到笔记', en: 'No memos found.', 'zh-TW': '沒有找到筆記' },
        tryAi: { zh: '试试 AI 搜索', en: 'Try AI Search', 'zh-TW': '試試 AI 搜尋' },
      },
    },
  },
  rarode: {
    empty: {
      title: { zh: '未找到相关的笔记', en: 'No memos found', 'zh-TW': '未找到相關的筆記' },
      tips: {
        '1': {
          zh: '建议将问题描述得更详细具体，或换个问题试试～',
          en: 'Suggest more detailed question or try another.',
          'zh-TW': '建議將問題描述得更詳細具體，或換個問題試試～',
        },
      },
    },
    guideTips: {
      '1': {
        zh: '问题描述越详细具体，结果的相关度就越高',
        en: 'The more precise the question, the closer the results',
        'zh-TW': '問題描述越詳細具體，結果的相關度就越高',
      },
      '2': {
        zh: '平时记的笔记越多，得到的答案就越有启发',
        en: 'The more memos you write, the more an answer has to say',
        'zh-TW': '平時記的筆記越多，得到的答案就越有啟發',
      },
      '3': {
        zh: '好的问题不止有一个答案，还会有许多新的启发',
        en: 'A good question has more than one answer, and leads to new ones',
        'zh-TW': '好的問題不止有一個答案，還會有許多新的啟發',
      },
    },
    search: {
      steps: { zh: '搜索步骤', en: 'Steps of the search', 'zh-TW': '搜尋步驟' },
      failed: {
        zh: '搜索中断了，请检查网络连接',
        en: 'The search was cut off. Check your connection.',
        'zh-TW': '搜尋中斷了，請檢查網路連線',
      },
      retry: { zh: '重试', en: 'Try again', 'zh-TW': '重試' },
      editing: {
        zh: '正在编辑中，请先保存',
        en: 'Editing, please post first',
        'zh-TW': '正在編輯中，請先儲存',
      },
    },
    slogan: { zh: '与你的笔记重逢', en: 'Meet your memos again', 'zh-TW': '與你的筆記重逢' },
    placeholder: {
      zh: '写下你的问题，从过往笔记中收获启发',
      en: 'Pose your questions and draw inspiration from past memos.',
      'zh-TW': '寫下你的問題，從過往筆記中收穫啟發',
    },
    send: { zh: '提问', en: 'Ask', 'zh-TW': '提問' },
    help: { zh: '使用说明', en: 'How it works', 'zh-TW': '使用說明' },
    history: {
      title: { zh: '历史问题', en: 'History', 'zh-TW': '歷史問題' },
      clear: { zh: '清除', en: 'Clear', 'zh-TW': '清除' },
    },
    recomment: {
      title: {
        zh: '不知道找什么？试试这几个',
        en: 'Try asking like this',
        'zh-TW': '不知道找什麼？試試這幾個',
      },
    },
    guide: {
      title1: { zh: '找一找', en: 'AI Find', 'zh-TW': '找一找' },
      desc1: {
        zh: '遇到新问题？试试让过往笔记来增援自己',
        en: 'Encountered a new issue? Refer to your past memos for insights.',
        'zh-TW': '遇到新問題？試試讓過往筆記來增援自己',
      },
      title2: { zh: '与笔记重逢', en: 'Meet your memos again', 'zh-TW': '與筆記重逢' },
      desc2: {
        zh: '用问题挖掘过往笔记，寻找启发当下的线索',
        en: 'Use questions to delve into past memos and search for clues that inspire the present.',
        'zh-TW': '用問題挖掘過往筆記，尋找啟發當下的線索',
      },
      question: {
        zh: '睡不好的时候，什么对我有用？',
        en: 'What helped me when I slept badly?',
        'zh-TW': '睡不好的時候，什麼對我有用？',
      },
      memo1: {
        zh: '一直睡不好，直到把手机留在了厨房。',
        en: 'Slept badly until I left the phone in the kitchen.',
        'zh-TW': '一直睡不好，直到把手機留在了廚房。',
      },
      memo2: {
        zh: '晚饭后散步，一觉睡到天亮。',
        en: 'A walk after dinner, and I slept through the night.',
        'zh-TW': '晚飯後散步，一覺睡到天亮。',
      },
    },
  },
})
