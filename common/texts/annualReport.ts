import { defineTexts } from './define'

/** What is said about the annual report. The report itself is written in Chinese alone. */
export default defineTexts('annualReport', {
  failed: {
    zh: '年度洞察没能生成，请再试一次',
    en: 'The annual report could not be made. Please try again.',
    'zh-TW': '年度洞察沒能產生，請再試一次',
  },
})
