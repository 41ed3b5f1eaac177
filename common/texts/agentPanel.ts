import { defineTexts } from './define'

/** The agent's panel on the home page, and its inbox. */
export default defineTexts('agentChatPage', {
  panel: {
    open: { zh: '打开 AI 对话', en: 'Open AI chat', 'zh-TW': '開啟 AI 對話' },
    close: { zh: '收起对话面板', en: 'Collapse chat panel', 'zh-TW': '收起對話面板' },
    openWindow: { zh: '在新窗口打开', en: 'Open in new window', 'zh-TW': '在新視窗開啟' },
    dock: { zh: '停靠到右侧', en: 'Dock to the right', 'zh-TW': '停靠到右側' },
    undock: { zh: '恢复悬浮面板', en: 'Restore floating panel', 'zh-TW': '恢復懸浮面板' },
    dockUnavailable: {
      zh: '窗口太窄，无法停靠',
      en: 'Window too narrow to dock',
      'zh-TW': '視窗太窄，無法停靠',
    },
  },
  actions: {
    quickActions: { zh: '对话操作', en: 'Conversation actions', 'zh-TW': '對話操作' },
    newConversation: { zh: '新建对话', en: 'New conversation', 'zh-TW': '新增對話' },
  },
  inbox: {
    trigger: { zh: '对话列表', en: 'Conversations', 'zh-TW': '對話列表' },
    loadFailed: {
      zh: '对话列表加载失败',
      en: 'Conversations could not be loaded',
      'zh-TW': '對話列表載入失敗',
    },
    triggerUnseen: {
      zh: '对话列表（有新的定时任务结果）',
      en: 'Conversations (new scheduled results)',
      'zh-TW': '對話列表（有新的定時任務結果）',
    },
    tabChats: { zh: '对话', en: 'Chats', 'zh-TW': '對話' },
    tabReminders: { zh: '定时任务', en: 'Scheduled', 'zh-TW': '定時任務' },
  },
  history: {
    empty: { zh: '暂无历史对话', en: 'No previous conversations', 'zh-TW': '暫無歷史對話' },
    untitled: { zh: '未命名对话', en: 'Untitled conversation', 'zh-TW': '未命名對話' },
  },
  reminders: {
    empty: { zh: '还没有定时任务的对话', en: 'No scheduled task chats yet', 'zh-TW': '還沒有定時任務的對話' },
    showMoreHistory: { zh: '查看更多', en: 'View more', 'zh-TW': '查看更多' },
    showLess: { zh: '收起', en: 'Show less', 'zh-TW': '收起' },
    today: { zh: '今天', en: 'Today', 'zh-TW': '今天' },
    yesterday: { zh: '昨天', en: 'Yesterday', 'zh-TW': '昨天' },
  },
})
