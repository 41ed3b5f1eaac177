/*
 * Labels the preference in which users describe themselves to the AI.
 */
import { defineTexts } from './define'

/**
 * The \n in the subtitle puts the examples on their own line; English adds a line holding one
 * space.
 */
export default defineTexts('components', {
  sheetPages: {
    preferences: {
      'ai-info_title': { zh: '关于我', en: 'About me', 'zh-TW': '關於我' },
      'ai-info_subtitle': {
        zh: '提供相关信息，让 AI 更了解你\n例如：职业、角色、性格特点等',
        en: 'Provide relevant information to help AI understand you better\n \nFor example: occupation, role, personality traits, etc.',
        'zh-TW': '提供相關資訊，讓 AI 更了解你\n例如：職業、角色、性格特點等',
      },
      'ai-info': { zh: '个性化信息', en: 'Personalized information', 'zh-TW': '個人化資訊' },
    },
  },
})
