import { defineTexts } from './define'

/** The sheet that sums up the months and years. */
export default defineTexts('page', {
  summary: {
    title: { zh: '记录统计', en: 'Record statistics', 'zh-TW': '記錄統計' },
    more: { zh: '更多', en: 'More', 'zh-TW': '更多' },
    month: { zh: '月', en: 'Month', 'zh-TW': '月' },
    year: { zh: '年', en: 'Year', 'zh-TW': '年' },
    footer: { zh: '查看更多统计分析', en: 'More', 'zh-TW': '查看更多統計分析' },
    chooseYear: { zh: '选择年份', en: 'Choose a year', 'zh-TW': '選擇年份' },
    share: { zh: '分享 {period}', en: 'Share {period}', 'zh-TW': '分享 {period}' },
    failed: { zh: '统计没能读取出来', en: 'The statistics could not be read', 'zh-TW': '統計沒能讀取出來' },
  },
})
