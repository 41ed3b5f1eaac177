import { defineTexts } from './define'

export default defineTexts('sidebar', {
  show: { zh: '显示侧边栏', en: 'Show Sidebar', 'zh-TW': '顯示側邊欄' },
  hide: { zh: '隐藏侧边栏', en: 'Hide Sidebar', 'zh-TW': '隱藏側邊欄' },
})
