import { defineTexts } from './define'

export default defineTexts('components', {
  sheetPages: {
    settings: {
      title: { zh: '设置', en: 'Settings', 'zh-TW': '設定' },
      tabs: {
        account: { zh: '账号', en: 'Account', 'zh-TW': '帳號' },
        device: { zh: '设备', en: 'Devices', 'zh-TW': '裝置' },
        preference: { zh: '通用', en: 'General', 'zh-TW': '一般' },
        shortcut: { zh: '快捷键', en: 'Shortcuts', 'zh-TW': '快速鍵' },
        review: { zh: '每日回顾', en: 'Daily review', 'zh-TW': '每日回顧' },
        ai: { zh: 'kovra AI', en: 'kovra AI', 'zh-TW': 'kovra AI' },
        connect: { zh: 'MCP / API', en: 'MCP / API', 'zh-TW': 'MCP / API' },
        data: { zh: '导入导出', en: 'Import & Export', 'zh-TW': '導入導出' },
        experimental: { zh: '实验室', en: 'Labs', 'zh-TW': '實驗室' },
      },
    },
  },
})
