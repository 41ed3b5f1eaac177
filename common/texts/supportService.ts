import { defineTexts } from './define'

/** What the local service says as the support service. */
export default defineTexts('supportService', {
  noTicket: { zh: '没有这条反馈', en: 'There is no such ticket', 'zh-TW': '沒有這則回饋' },
  isSolved: { zh: '这条反馈已经解决', en: 'This ticket is solved', 'zh-TW': '這則回饋已經解決' },
  noDocument: { zh: '没有这篇文档', en: 'There is no such document', 'zh-TW': '沒有這篇文件' },
  badMessage: { zh: '内容为空或太长', en: 'The text is empty or too long', 'zh-TW': '內容為空或太長' },
  badType: { zh: '请选择反馈类型', en: 'Choose a kind of feedback', 'zh-TW': '請選擇回饋類型' },
  badFile: { zh: '有附件没有上传', en: 'An attachment has not been uploaded', 'zh-TW': '有附件沒有上傳' },
  subject: { zh: '反馈 {number}', en: 'Ticket {number}', 'zh-TW': '回饋 {number}' },
  automaticReply: {
    zh: '这是自动回复。服务运行在你自己的电脑上，没有人会阅读反馈。你的消息已存为一个文件，位于：\n{place}',
    en: 'This is an automatic reply. The service runs on your own machine, and nobody reads tickets here. Your message is now a file in:\n{place}',
    'zh-TW':
      '這是自動回覆。服務執行在你自己的電腦上，沒有人會閱讀回饋。你的訊息已存為一個檔案，位於：\n{place}',
  },
  notice: {
    zh: '你的反馈「{title}」有一条自动回复。<a href="{address}">查看我的反馈</a>',
    en: 'Your ticket “{title}” has an automatic reply. <a href="{address}">See my feedback</a>',
    'zh-TW': '你的回饋「{title}」有一則自動回覆。<a href="{address}">查看我的回饋</a>',
  },
})
