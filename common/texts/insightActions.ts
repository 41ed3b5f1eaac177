/*
 * Supplies the three-language wording for acting on an insight report: copying, sharing, rating it
 * and carrying on the conversation with Agent. The texts are registered under 'memoInsight'.
 */
import { defineTexts } from './define'

/**
 * The copy label stands apart from its two outcomes, copy_success and copy_fail, so a change of
 * wording should keep all three in step. None of these texts takes a value.
 */
export default defineTexts('memoInsight', {
  continueIntro: {
    title: {
      zh: '和 Agent 继续聊聊洞察报告',
      en: 'Keep exploring this insight with Agent',
      'zh-TW': '和 Agent 繼續聊聊洞察報告',
    },
    subtitle: {
      zh: '洞察里的疑惑，逐一梳理清晰',
      en: 'Clarify every question from your insight, one by one',
      'zh-TW': '洞察裡的疑惑，逐一梳理清晰',
    },
  },
  copy_success: {
    zh: '内容已复制到剪贴板',
    en: 'Content copied to clipboard',
    'zh-TW': '內容已複製到剪貼簿',
  },
  submit: {
    success: { zh: '已提交', en: 'Submitted', 'zh-TW': '已提交' },
  },
  content: {
    feedback: { zh: '已反馈', en: 'Feedback', 'zh-TW': '已回饋' },
  },
  copy: { zh: '复制', en: 'Copy', 'zh-TW': '複製' },
  share: { zh: '分享', en: 'Share', 'zh-TW': '分享' },
  copy_fail: { zh: '复制失败', en: 'Copy failed', 'zh-TW': '複製失敗' },
  like: { zh: '有用', en: 'Useful', 'zh-TW': '有用' },
  unlike: { zh: '没用', en: 'Not useful', 'zh-TW': '沒用' },
  continueChat: { zh: '和 Agent 继续聊', en: 'Continue with Agent', 'zh-TW': '和 Agent 繼續聊' },
})
