import { defineTexts } from './define'

/** Around the agent's conversation: its menu, its banner, and the notice about its button. */
export default defineTexts('agentUi', {
  more: { zh: '更多', en: 'More', 'zh-TW': '更多' },
  manage: { zh: '管理', en: 'Manage', 'zh-TW': '管理' },
  resetSize: { zh: '恢复默认尺寸', en: 'Reset size', 'zh-TW': '恢復預設尺寸' },
  newMessage: { zh: '{name}发来一条新消息', en: 'New message from {name}', 'zh-TW': '{name}傳來一則新訊息' },
  unsent: {
    zh: '你有一条还没发给 Agent 的消息，退出登录会丢失它。',
    en: 'You have begun a message to the Agent that is not sent yet. Logging out will lose it.',
    'zh-TW': '你有一則還沒傳給 Agent 的訊息，退出登入會丟失它。',
  },
  dismiss: { zh: '收起消息提醒', en: 'Dismiss notification', 'zh-TW': '收起訊息提醒' },
  entryNotice: {
    title: { zh: '从首页和 Agent 开聊', en: 'Chat with Agent from Home', 'zh-TW': '從首頁和 Agent 開聊' },
    message: {
      zh: '现在可以从首页和 Agent 开聊。可在「设置 → 通用 → 在首页显示 AI Agent 入口」中关闭。',
      en: 'You can now chat with Agent from Home. To hide the entry, go to Settings → General → Show AI Agent entry on the home page.',
      'zh-TW': '現在可以從首頁和 Agent 開聊。可在「設定 → 一般 → 在首頁顯示 AI Agent 入口」中關閉。',
    },
    confirm: { zh: '我知道了', en: 'Got it', 'zh-TW': '我知道了' },
  },
})
