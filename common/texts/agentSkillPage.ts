import { defineTexts } from './define'

/** The page of the agent's skills. */
export default defineTexts('agentSkillPage', {
  title: { zh: '技能与玩法', en: 'Skills and ideas', 'zh-TW': '技能與玩法' },
  tabsLabel: { zh: '技能与玩法分类', en: 'Skills or ideas', 'zh-TW': '技能與玩法分類' },
  sendButton: { zh: '发送', en: 'Send', 'zh-TW': '傳送' },
})
