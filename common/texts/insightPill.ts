/*
 * Supplies the hint that there are too few notes for an insight.
 */
import { defineTexts } from './define'

export default defineTexts('page', {
  rarode: {
    search: {
      insightTip: {
        zh: '笔记太少，无法进行洞察',
        en: 'Too few notes for insights',
        'zh-TW': '筆記太少，無法進行洞察',
      },
    },
  },
})
