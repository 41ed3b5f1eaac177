import { defineTexts } from './define'

/** What the local service writes for the memory. */
export default defineTexts('memoryService', {
  fragments: {
    tag: { zh: '持续记录「{tag}」', en: 'Keeps writing about “{tag}”', 'zh-TW': '持續記錄「{tag}」' },
    night: { zh: '常在深夜记录', en: 'Often writes late at night', 'zh-TW': '常在深夜記錄' },
    morning: { zh: '常在上午记录', en: 'Often writes in the morning', 'zh-TW': '常在上午記錄' },
    afternoon: { zh: '常在下午记录', en: 'Often writes in the afternoon', 'zh-TW': '常在下午記錄' },
    evening: { zh: '常在晚上记录', en: 'Often writes in the evening', 'zh-TW': '常在晚上記錄' },
    goals: {
      zh: '会记下计划，例如「{text}」',
      en: 'Notes down plans, such as “{text}”',
      'zh-TW': '會記下計劃，例如「{text}」',
    },
    values: {
      zh: '会写到看重的事，例如「{text}」',
      en: 'Writes about what matters, such as “{text}”',
      'zh-TW': '會寫到看重的事，例如「{text}」',
    },
    emotions: {
      zh: '会留意自己的情绪，例如「{text}」',
      en: 'Notices feelings, such as “{text}”',
      'zh-TW': '會留意自己的情緒，例如「{text}」',
    },
    relationships: {
      zh: '会写到身边的人，例如「{text}」',
      en: 'Writes about other people, such as “{text}”',
      'zh-TW': '會寫到身邊的人，例如「{text}」',
    },
    busyDay: {
      zh: '{day} 写得特别多，其中有「{text}」',
      en: 'Wrote a lot on {day}, including “{text}”',
      'zh-TW': '{day} 寫得特別多，其中有「{text}」',
    },
  },
  documents: {
    user: { zh: '用户画像', en: 'User profile', 'zh-TW': '使用者畫像' },
    memory: { zh: '记忆', en: 'Memory', 'zh-TW': '記憶' },
    basis: {
      zh: '依据 {first} 至 {last} 的 {count} 条笔记。',
      en: 'Based on 1 memo of {first}. | Based on {count} memos from {first} to {last}.',
      'zh-TW': '依據 {first} 至 {last} 的 {count} 條筆記。',
    },
    line: {
      zh: '{content}（{count} 条笔记）',
      en: '{content} (1 memo) | {content} ({count} memos)',
      'zh-TW': '{content}（{count} 條筆記）',
    },
  },
  chat: {
    question: {
      zh: '关于「{tag}」，我接下来可以做些什么？',
      en: 'What could I do next about “{tag}”?',
      'zh-TW': '關於「{tag}」，我接下來可以做些什麼？',
    },
    plainQuestion: {
      zh: '我接下来可以把注意力放在哪里？',
      en: 'Where could I put my attention next?',
      'zh-TW': '我接下來可以把注意力放在哪裡？',
    },
    withMemory: {
      zh: '你的记忆档案里有这些线索：',
      en: 'Your memory file holds these clues:',
      'zh-TW': '你的記憶檔案裡有這些線索：',
    },
    advice: {
      zh: '可以从其中最常出现的一条开始，重读相关的笔记。',
      en: 'Begin with the one that comes up most, and reread its memos.',
      'zh-TW': '可以從其中最常出現的一條開始，重讀相關的筆記。',
    },
    withoutMemory: {
      zh: '我不了解你的情况，只能给出一般的建议：先写下想要的结果，再选一件今天就能做的小事。',
      en: 'I know nothing about you, so the advice is general: write down what you want, then choose one small thing to do today.',
      'zh-TW': '我不了解你的情況，只能給出一般的建議：先寫下想要的結果，再選一件今天就能做的小事。',
    },
  },
  refusals: {
    noMemos: {
      zh: '这个范围里没有笔记',
      en: 'There are no memos in this range',
      'zh-TW': '這個範圍裡沒有筆記',
    },
    noMemory: { zh: '还没有生成记忆档案', en: 'There is no memory file yet', 'zh-TW': '還沒有生成記憶檔案' },
    interrupted: {
      zh: '生成已中断，请重新开始',
      en: 'The work was interrupted. Please start it again.',
      'zh-TW': '生成已中斷，請重新開始',
    },
  },
})
