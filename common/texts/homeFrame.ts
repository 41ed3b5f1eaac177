/*
 * Labels for showing, hiding and naming the sidebar, and for the widths of the sidebar and the AI
 * chat.
 */
import { defineTexts } from './define'

export default defineTexts('sidebar', {
  show: { zh: '显示侧边栏', en: 'Show Sidebar', 'zh-TW': '顯示側邊欄' },
  hide: { zh: '隐藏侧边栏', en: 'Hide Sidebar', 'zh-TW': '隱藏側邊欄' },
  label: { zh: '侧边栏', en: 'Sidebar', 'zh-TW': '側邊欄' },
  width: { zh: '侧边栏宽度', en: 'Width of the sidebar', 'zh-TW': '側邊欄寬度' },
  agentWidth: { zh: 'AI 对话宽度', en: 'Width of the AI chat', 'zh-TW': 'AI 對話寬度' },
})
