/*
 * Names the environments to switch between. Its keys sit under sheetPages.preferences, like those
 * of the AI profile, without overlapping.
 */
import { defineTexts } from './define'

export default defineTexts('components', {
  sheetPages: {
    preferences: {
      env: { zh: '切换环境', en: 'Switch environment', 'zh-TW': '切換環境' },
      env_production: { zh: '生产环境', en: 'Production environment', 'zh-TW': '正式環境' },
      env_development: { zh: '测试环境', en: 'Test', 'zh-TW': '測試環境' },
      env_pre: { zh: 'pre环境', en: 'Pre-release', 'zh-TW': 'pre環境' },
    },
  },
})
