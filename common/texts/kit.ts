import { defineTexts } from './define'

export default defineTexts('kit', {
  notice: { zh: '提示', en: 'Notice', 'zh-TW': '提示' },
  question: { zh: '确认', en: 'Please confirm', 'zh-TW': '確認' },
  input: { zh: '输入', en: 'Enter text', 'zh-TW': '輸入' },
  inputPlaceholder: { zh: '请输入内容', en: 'Type here', 'zh-TW': '請輸入內容' },
})
