import { defineTexts } from './define'

/** The agreements of a service that runs on the user's own machine. */
export default defineTexts('terms', {
  terms: {
    title: { zh: '用户协议', en: 'User terms', 'zh-TW': '使用者協議' },
    text: {
      zh: '这个服务运行在你自己的电脑上，只为你工作。你写下的一切都属于你。笔记保存在本机，没有别人替你备份，请自己留一份副本。',
      en: 'This service runs on your own computer and works for you alone. All that you write is yours. Your memos are stored on this machine, and nobody else keeps a copy: please make backups of your own.',
      'zh-TW':
        '這個服務運行在你自己的電腦上，只為你工作。你寫下的一切都屬於你。筆記儲存在本機，沒有別人替你備份，請自己留一份副本。',
    },
  },
  privacy: {
    title: { zh: '隐私协议', en: 'Privacy policy', 'zh-TW': '隱私協議' },
    text: {
      zh: '你的账号、笔记和附件只保存在这台电脑上，服务不会把它们发送给任何人，也不统计你的使用。注销账号会删除它的全部内容。',
      en: 'Your account, memos and attachments stay on this computer. The service sends them to nobody and does not count what you do. Deleting your account deletes everything that belongs to it.',
      'zh-TW':
        '你的帳號、筆記和附件只儲存在這台電腦上，服務不會把它們傳送給任何人，也不統計你的使用。註銷帳號會刪除它的全部內容。',
    },
  },
  annualReport: {
    title: { zh: '年度报告隐私声明', en: 'Privacy of the annual report', 'zh-TW': '年度報告隱私聲明' },
    text: {
      zh: '年度报告由这台电脑上的服务按固定规则统计你 2025 年的笔记而成，不使用 AI 模型，也不会把笔记发送给任何人。报告只有你能看到，注销账号时会一并删除。',
      en: 'The service on this computer makes the report from your memos of 2025 by fixed rules. It uses no AI model and sends your memos to nobody. Only you can see the report, and it is deleted with your account.',
      'zh-TW':
        '年度報告由這台電腦上的服務按固定規則統計你 2025 年的筆記而成，不使用 AI 模型，也不會把筆記傳送給任何人。報告只有你能看到，註銷帳號時會一併刪除。',
    },
  },
})
