import { defineTexts } from './define'

/** Help for those who are new. */
export default defineTexts('onboarding', {
  dialogs: {
    heatgrid: {
      title: { zh: '热力图', en: 'Hetamap', 'zh-TW': '熱力圖' },
      desc: {
        zh: '纵向代表周一至周日，横向是由近及远的周数； 颜色越深，代表当日记录越多。',
        en: 'Vertical represents Mon-Sun; horizontal shows recent to distant weeks. Deeper color means more records.',
        'zh-TW': '縱向代表週一至週日，橫向是由近及遠的週數； 顏色越深，代表當日記錄越多。',
      },
      earlier: { zh: '更早', en: 'Earlier', 'zh-TW': '更早' },
      thisWeek: { zh: '本周', en: 'This week', 'zh-TW': '本週' },
    },
    action: {
      next: { zh: '下一条', en: 'Next', 'zh-TW': '下一條' },
      done: { zh: '立即探索', en: 'Okay, got it!', 'zh-TW': '立即探索' },
    },
  },
})
