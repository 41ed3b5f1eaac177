import { defineTexts } from './define'

/** The sheet in which the agent is looked after. */
export default defineTexts('agentUi', {
  management: { zh: 'Agent 管理', en: 'Agent management', 'zh-TW': 'Agent 管理' },
  tasks: { zh: '定时任务', en: 'Scheduled tasks', 'zh-TW': '定時任務' },
  weixinConnectionTitle: {
    zh: '微信连接 AI Agent',
    en: 'Connect WeChat to AI Agent',
    'zh-TW': '微信連接 AI Agent',
  },
  createTask: { zh: '新建定时任务', en: 'Create scheduled task', 'zh-TW': '新增定時任務' },
  createTaskPrompt: {
    zh: '帮我创建一个定时任务',
    en: 'Help me create a scheduled task',
    'zh-TW': '幫我建立一個定時任務',
  },
  tryIt: { zh: '去试试', en: 'Try it', 'zh-TW': '去試試' },
  nickname: { zh: 'Agent 昵称', en: 'Agent name', 'zh-TW': 'Agent 暱稱' },
  editName: { zh: '修改昵称', en: 'Edit name', 'zh-TW': '修改暱稱' },
  cancel: { zh: '取消', en: 'Cancel', 'zh-TW': '取消' },
  save: { zh: '保存', en: 'Save', 'zh-TW': '儲存' },
  saveFailed: {
    zh: '保存失败，请重试',
    en: 'Could not save. Please try again.',
    'zh-TW': '儲存失敗，請重試',
  },
  balance: { zh: '剩余额度', en: 'Remaining points', 'zh-TW': '剩餘額度' },
  entitlement: { zh: '可用权益额度', en: 'Available daily points', 'zh-TW': '可用權益額度' },
  dailyReset: { zh: '每日 0 点重置', en: 'Resets daily at midnight', 'zh-TW': '每日 0 點重置' },
  points: {
    zh: '{remaining} / {limit} 点',
    en: '{remaining} / {limit} points',
    'zh-TW': '{remaining} / {limit} 點',
  },
  skillsAndPlay: { zh: '技能与玩法', en: 'Skills and ideas', 'zh-TW': '技能與玩法' },
  connectWeixin: { zh: '连接微信', en: 'Connect WeChat', 'zh-TW': '連接微信' },
  unbound: { zh: '未绑定', en: 'Not connected', 'zh-TW': '未綁定' },
  weixinHint: {
    zh: '连接微信为实验性功能，连接可能不稳定',
    en: 'WeChat connection is experimental and may be unstable.',
    'zh-TW': '連接微信為實驗性功能，連接可能不穩定',
  },
})
