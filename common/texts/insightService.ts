import { defineTexts } from './define'

/** What the local service writes for insights. */
export default defineTexts('insightService', {
  categories: {
    recent: { zh: '最近', en: 'Recent', 'zh-TW': '最近' },
    featured: { zh: '精选', en: 'Featured', 'zh-TW': '精選' },
    review: { zh: '复盘', en: 'Looking back', 'zh-TW': '復盤' },
    self: { zh: '认识自己', en: 'Yourself', 'zh-TW': '認識自己' },
    thinking: { zh: '思考', en: 'Thinking', 'zh-TW': '思考' },
    custom: { zh: '自定义', en: 'Custom', 'zh-TW': '自訂' },
  },
  perspectives: {
    overview: {
      title: { zh: '全面回顾', en: 'Overview', 'zh-TW': '全面回顧' },
      desc: {
        zh: '这段时间，你都在想些什么',
        en: 'What has been on your mind',
        'zh-TW': '這段時間，你都在想些什麼',
      },
      heading: { zh: '每个主题的最新一条', en: 'The latest on each subject', 'zh-TW': '每個主題的最新一條' },
      question: {
        zh: '哪个主题值得你再多花一点时间？',
        en: 'Which subject deserves more of your time?',
        'zh-TW': '哪個主題值得你再多花一點時間？',
      },
    },
    growth: {
      title: { zh: '今昔对照', en: 'Then and now', 'zh-TW': '今昔對照' },
      desc: {
        zh: '同一个主题，最早和最近的想法',
        en: 'Your first and your latest thought on a subject',
        'zh-TW': '同一個主題，最早和最近的想法',
      },
      heading: { zh: '最早与最近', en: 'First and latest', 'zh-TW': '最早與最近' },
      question: {
        zh: '你的看法变了吗？是什么改变了它？',
        en: 'Has your view changed, and what changed it?',
        'zh-TW': '你的看法變了嗎？是什麼改變了它？',
      },
    },
    looseEnds: {
      title: { zh: '未竟之事', en: 'Loose ends', 'zh-TW': '未竟之事' },
      desc: {
        zh: '找出记下来却可能还没做的事',
        en: 'Things you noted and may not have done',
        'zh-TW': '找出記下來卻可能還沒做的事',
      },
      heading: { zh: '像是待办的笔记', en: 'Memos that read like plans', 'zh-TW': '像是待辦的筆記' },
      question: {
        zh: '哪一件今天就可以开始？',
        en: 'Which of these could you begin today?',
        'zh-TW': '哪一件今天就可以開始？',
      },
    },
    rhythm: {
      title: { zh: '记录节奏', en: 'Rhythm', 'zh-TW': '記錄節奏' },
      desc: { zh: '你在什么时候写得最多', en: 'When you write the most', 'zh-TW': '你在什麼時候寫得最多' },
      heading: {
        zh: '写得最多的那些天',
        en: 'The days on which you wrote the most',
        'zh-TW': '寫得最多的那些天',
      },
      question: {
        zh: '那些天有什么不一样？',
        en: 'What was different about those days?',
        'zh-TW': '那些天有什麼不一樣？',
      },
    },
    values: {
      title: { zh: '价值澄清', en: 'Values', 'zh-TW': '價值澄清' },
      desc: {
        zh: '从笔记里看见你在意什么',
        en: 'See what matters to you',
        'zh-TW': '從筆記裡看見你在意什麼',
      },
      heading: { zh: '谈到看重之事的笔记', en: 'Memos about what matters', 'zh-TW': '談到看重之事的筆記' },
      question: {
        zh: '你的时间花在这些事上了吗？',
        en: 'Does your time go to these things?',
        'zh-TW': '你的時間花在這些事上了嗎？',
      },
    },
    emotions: {
      title: { zh: '情绪线索', en: 'Feelings', 'zh-TW': '情緒線索' },
      desc: {
        zh: '回看那些带着情绪的时刻',
        en: 'Look back at moments of feeling',
        'zh-TW': '回看那些帶著情緒的時刻',
      },
      heading: { zh: '提到情绪的笔记', en: 'Memos that name a feeling', 'zh-TW': '提到情緒的筆記' },
      question: {
        zh: '这些时刻之前，通常发生了什么？',
        en: 'What tends to come before these moments?',
        'zh-TW': '這些時刻之前，通常發生了什麼？',
      },
    },
    gratitude: {
      title: { zh: '小确幸', en: 'Good moments', 'zh-TW': '小確幸' },
      desc: {
        zh: '收集让你开心和感激的事',
        en: 'Gather what made you glad',
        'zh-TW': '收集讓你開心和感激的事',
      },
      heading: { zh: '开心与感激', en: 'Glad and grateful', 'zh-TW': '開心與感激' },
      question: {
        zh: '怎样让这样的时刻多一些？',
        en: 'How could there be more of these?',
        'zh-TW': '怎樣讓這樣的時刻多一些？',
      },
    },
    people: {
      title: { zh: '身边的人', en: 'People', 'zh-TW': '身邊的人' },
      desc: { zh: '看看你写到了哪些人', en: 'Who appears in your memos', 'zh-TW': '看看你寫到了哪些人' },
      heading: { zh: '写到别人的笔记', en: 'Memos about other people', 'zh-TW': '寫到別人的筆記' },
      question: {
        zh: '有没有谁，你想联系一下？',
        en: 'Is there somebody you would like to call?',
        'zh-TW': '有沒有誰，你想聯繫一下？',
      },
    },
    questions: {
      title: { zh: '悬而未决', en: 'Open questions', 'zh-TW': '懸而未決' },
      desc: {
        zh: '重新面对你问过的问题',
        en: 'Return to the questions you asked',
        'zh-TW': '重新面對你問過的問題',
      },
      heading: { zh: '你问过的问题', en: 'Questions you asked', 'zh-TW': '你問過的問題' },
      question: {
        zh: '现在的你会怎么回答？',
        en: 'How would you answer them now?',
        'zh-TW': '現在的你會怎麼回答？',
      },
    },
    connections: {
      title: { zh: '意外关联', en: 'Connections', 'zh-TW': '意外關聯' },
      desc: {
        zh: '发现不同主题交汇的地方',
        en: 'Find where your subjects meet',
        'zh-TW': '發現不同主題交匯的地方',
      },
      heading: {
        zh: '连接多个主题的笔记',
        en: 'Memos that join several subjects',
        'zh-TW': '連結多個主題的筆記',
      },
      question: {
        zh: '这些主题还能怎样互相启发？',
        en: 'What else could these subjects teach each other?',
        'zh-TW': '這些主題還能怎樣互相啟發？',
      },
    },
    depth: {
      title: { zh: '深度思考', en: 'Deep thoughts', 'zh-TW': '深度思考' },
      desc: {
        zh: '重读你写得最用心的笔记',
        en: 'Reread what you wrote at length',
        'zh-TW': '重讀你寫得最用心的筆記',
      },
      heading: { zh: '最长的笔记', en: 'Your longest memos', 'zh-TW': '最長的筆記' },
      question: {
        zh: '哪一条可以写成一篇文章？',
        en: 'Which of these could become an essay?',
        'zh-TW': '哪一條可以寫成一篇文章？',
      },
    },
    forgotten: {
      title: { zh: '旧笔记重逢', en: 'Long ago', 'zh-TW': '舊筆記重逢' },
      desc: { zh: '和最早的自己见一面', en: 'Meet your earliest self', 'zh-TW': '和最早的自己見一面' },
      heading: { zh: '最早的笔记', en: 'Your earliest memos', 'zh-TW': '最早的筆記' },
      question: {
        zh: '你想对那时的自己说些什么？',
        en: 'What would you tell yourself back then?',
        'zh-TW': '你想對那時的自己說些什麼？',
      },
    },
  },
  report: {
    reading: {
      zh: '正在阅读 {count} 条笔记',
      en: 'Reading 1 memo | Reading {count} memos',
      'zh-TW': '正在閱讀 {count} 條筆記',
    },
    thinking: {
      zh: '范围内共有 {count} 条笔记。先统计标签，再按「{title}」挑出值得重读的几条。',
      en: 'Memos in the scope: {count}. First count their tags, then choose some to reread for “{title}”.',
      'zh-TW': '範圍內共有 {count} 條筆記。先統計標籤，再按「{title}」挑出值得重讀的幾條。',
    },
    span: {
      zh: '这次读了 **{count}** 条笔记，写于 {first} 至 {last}，分布在 {days} 天里。',
      en: 'This report read **{count}** memos, written from {first} to {last}. Days with a memo: {days}.',
      'zh-TW': '這次讀了 **{count}** 條筆記，寫於 {first} 至 {last}，分布在 {days} 天裡。',
    },
    oneDay: {
      zh: '这次读了 **{count}** 条笔记，写于 {first}。',
      en: 'This report read **1** memo, written on {first}. | This report read **{count}** memos, written on {first}.',
      'zh-TW': '這次讀了 **{count}** 條筆記，寫於 {first}。',
    },
    subjects: { zh: '主题', en: 'Subjects', 'zh-TW': '主題' },
    tagLine: {
      zh: '{tag}：{count} 条',
      en: '{tag}: 1 memo | {tag}: {count} memos',
      'zh-TW': '{tag}：{count} 條',
    },
    chosen: { zh: '你写下的', en: 'What you wrote', 'zh-TW': '你寫下的' },
    matching: { zh: '与提示词有关的笔记', en: 'Memos that fit your prompt', 'zh-TW': '與提示詞有關的筆記' },
    nothing: {
      zh: '这个范围里没有这样的笔记。下面是最近的几条。',
      en: 'The scope holds no such memo. These are the latest.',
      'zh-TW': '這個範圍裡沒有這樣的筆記。下面是最近的幾條。',
    },
    quote: { zh: '{day}：「{text}」', en: '{day}: “{text}”', 'zh-TW': '{day}：「{text}」' },
    noText: { zh: '（没有文字）', en: '(no text)', 'zh-TW': '（沒有文字）' },
    closing: { zh: '留给你的问题', en: 'A question for you', 'zh-TW': '留給你的問題' },
    question: {
      zh: '现在再读，你想补充些什么？',
      en: 'Reading it again, what would you add?',
      'zh-TW': '現在再讀，你想補充些什麼？',
    },
  },
  refusals: {
    runningLimit: {
      zh: '当前有进行中的洞察，请稍后再试',
      en: 'Several insights are still running. Please try again later.',
      'zh-TW': '目前有進行中的洞察，請稍後再試',
    },
    tooFew: {
      zh: '符合条件的笔记数量不足',
      en: 'Not enough matching memos',
      'zh-TW': '符合條件的筆記數量不足',
    },
    noPerspective: { zh: '这个视角不存在', en: "This perspective doesn't exist", 'zh-TW': '這個視角不存在' },
    noInsight: { zh: '这条洞察不存在', en: "This insight doesn't exist", 'zh-TW': '這條洞察不存在' },
    incomplete: {
      zh: '请填写标题、描述和提示词',
      en: 'Please fill in title, description and prompt',
      'zh-TW': '請填寫標題、描述和提示詞',
    },
    changed: {
      zh: '请求内容校验失败，请重试',
      en: 'The request was changed on its way. Please try again.',
      'zh-TW': '請求內容校驗失敗，請重試',
    },
    interrupted: {
      zh: '洞察已中断，请重新开始',
      en: 'The insight was interrupted. Please start it again.',
      'zh-TW': '洞察已中斷，請重新開始',
    },
  },
})
