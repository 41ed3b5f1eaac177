import { defineTexts } from './define'

/** Calendars, bar charts, and the cards on which statistics are shared. */
export default defineTexts('components', {
  shareMonth: {
    month: { zh: '月', en: 'Month', 'zh-TW': '月' },
    memoCount: { zh: '笔记', en: 'Memos', 'zh-TW': '筆記' },
    words: { zh: '字数', en: 'Words', 'zh-TW': '字數' },
    word: { zh: '字', en: 'Words', 'zh-TW': '字' },
    days: { zh: '记录天数', en: 'Days', 'zh-TW': '記錄天數' },
  },
  charts: {
    bar: {
      word: { zh: '字', en: 'Words', 'zh-TW': '字' },
      memo: { zh: '条笔记', en: 'MEMOs', 'zh-TW': '條筆記' },
      day: { zh: '天', en: 'Days', 'zh-TW': '天' },
      unit: { zh: '月', en: 'Month', 'zh-TW': '月' },
      tip: { zh: ' 条笔记', en: ' MEMOs', 'zh-TW': ' 條筆記' },
    },
  },
  shareStat: {
    title: { zh: '生成分享卡片', en: 'Share MEMO card', 'zh-TW': '生成分享卡片' },
    creating: {
      zh: '制作图片中，请稍等...',
      en: 'Preparing MEMO card, please wait...',
      'zh-TW': '製作圖片中，請稍等...',
    },
    created: {
      zh: '制作完成，可长按或右键保存图片',
      en: 'You can long press to save card or use right-clicking.',
      'zh-TW': '製作完成，可長按或右鍵保存圖片',
    },
    failed: {
      zh: '图片没能生成，请关闭后再试一次',
      en: 'The image could not be made. Please close this and try again.',
      'zh-TW': '圖片沒能產生，請關閉後再試一次',
    },
    month: {
      new: { zh: '新增笔记', en: 'Added MEMO', 'zh-TW': '新增筆記' },
      words: { zh: '新增字数', en: 'Added Words', 'zh-TW': '新增字數' },
      record: { zh: '本月记录天数', en: ' Recorded Days', 'zh-TW': '本月記錄天數' },
      memos: { zh: '单日最多笔记', en: 'Max Memos a Day', 'zh-TW': '單日最多筆記' },
      dayWords: { zh: '单日最高字数', en: ' Max Words a Day', 'zh-TW': '單日最高字數' },
      days: { zh: '累计记录天数', en: 'Day Streak', 'zh-TW': '累計記錄天數' },
      footer: {
        slogan: {
          zh: '一直写下去，线索慢慢清晰',
          en: 'Keep writing, and the threads become clear',
          'zh-TW': '一直寫下去，線索慢慢清晰',
        },
      },
    },
    year: { zh: '最近一年记录情况', en: 'Records of last 365 days', 'zh-TW': '最近一年記錄情況' },
    yearStat: {
      memoCount: { zh: '累计笔记', en: 'MEMO Total MEMO', 'zh-TW': '累計筆記' },
      words: { zh: '累计字数', en: 'Total Words', 'zh-TW': '累計字數' },
      days: { zh: '记录天数', en: 'Total Recorded Days', 'zh-TW': '記錄天數' },
      tags: { zh: '累计标签', en: ' Total Tags', 'zh-TW': '累計標籤' },
    },
  },
})
