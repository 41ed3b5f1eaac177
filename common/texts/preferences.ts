/*
 * Holds the labels of the preferences page in three languages: appearance, language, font, memo
 * display, uploads, the menu bar icon, the new note window, start at login and the password lock.
 * A smaller settings branch beside it covers a notes tab and the WeChat input reminder. Both sit
 * under sheetPages in the group 'components', and the whole tree goes through one defineTexts
 * call.
 */
import { defineTexts } from './define'

/**
 * The branch sheetPages is also declared in reviewRule.ts under the same group, with the children
 * dailyReview and reviewSettings, so a new child here must not reuse those names. Choices are
 * stored in two shapes. Theme, font and line height use flat sibling keys, where lineHeight is the
 * label and lineHeight_small, lineHeight_medium and lineHeight_large are its values. The tray and
 * new note choices are nested instead, in trayFeature and newNoteAfterPublish. The path
 * sheetPages.preferences.preferences.header repeats a name because the inner level is one section
 * of the page, next to clientSettings. Each memoSourceType text holds both the label and its
 * explanation in one string, parted by a colon.
 */
export default defineTexts('components', {
  sheetPages: {
    preferences: {
      preferences: {
        header: { zh: '显示偏好', en: 'Show preferences', 'zh-TW': '顯示偏好' },
      },
      clientSettings: {
        header: { zh: '桌面客户端', en: 'Desktop app', 'zh-TW': '桌面用戶端' },
      },
      theme: { zh: '外观', en: 'Appearance', 'zh-TW': '外觀' },
      themeLight: { zh: '浅色', en: 'Light', 'zh-TW': '淺色' },
      themeDark: { zh: '深色', en: 'Dark', 'zh-TW': '深色' },
      themeAuto: { zh: '跟随系统', en: 'Follow the system', 'zh-TW': '跟隨系統' },
      language: { zh: '语言（全平台）', en: 'Language (all platform)', 'zh-TW': '語言（全平台）' },
      font: { zh: '字体', en: 'Font', 'zh-TW': '字型' },
      fontDefault: { zh: '默认', en: 'Default', 'zh-TW': '預設' },
      fontSystem: { zh: '跟随系统', en: 'Follow the system', 'zh-TW': '跟隨系統' },
      fontSize: { zh: '正文字号', en: 'Body font size', 'zh-TW': '內文字級' },
      lineHeight: { zh: '正文行高', en: 'Body font height', 'zh-TW': '內文行高' },
      lineHeight_small: { zh: '紧凑', en: 'Compact', 'zh-TW': '緊湊' },
      lineHeight_medium: { zh: '默认', en: 'Default', 'zh-TW': '預設' },
      lineHeight_large: { zh: '宽松', en: 'Loose', 'zh-TW': '寬鬆' },
      heatmap: { zh: '显示热力图', en: 'Show heatmap', 'zh-TW': '顯示熱力圖' },
      memoSourceDisplay: { zh: '显示笔记来源', en: 'Show memo source', 'zh-TW': '顯示筆記來源' },
      memoSourceTypePaste: {
        zh: '摘录：从剪贴板粘贴输入的内容',
        en: 'Excerpt: Content entered by pasting from the clipboard',
        'zh-TW': '摘錄：從剪貼簿貼上輸入的內容',
      },
      memoSourceTypeApi: {
        zh: 'API：通过 API 自动写入的内容',
        en: 'API: Content automatically written via the API',
        'zh-TW': 'API：透過 API 自動寫入的內容',
      },
      memoSourceTypeAi: {
        zh: 'AI：通过 MCP 服务写入的内容',
        en: 'AI: Content written via MCP services',
        'zh-TW': 'AI：透過 MCP 服務寫入的內容',
      },
      agentEntryDisplay: {
        zh: '在首页显示 AI Agent 入口',
        en: 'Show AI Agent entry on the home page',
        'zh-TW': '在首頁顯示 AI Agent 入口',
      },
      memoToggle: { zh: '笔记折叠', en: 'Memo folding', 'zh-TW': '筆記摺疊' },
      quoteToggle: { zh: '引用 / 被引用折叠', en: 'Quoted/Cited Folding', 'zh-TW': '引用 / 被引用摺疊' },
      original: { zh: '上传原图', en: 'Upload original image', 'zh-TW': '上傳原圖' },
      videoOriginal: { zh: '上传原视频', en: 'Upload original video', 'zh-TW': '上傳原始影片' },
      zenMode: { zh: '禅定模式', en: 'Meditation mode', 'zh-TW': '禪定模式' },
      tray: { zh: '菜单栏图标操作', en: 'Menu Bar Icon Action', 'zh-TW': '選單列圖示操作' },
      trayFeature: {
        newNote: { zh: '新建笔记', en: 'Create a new memo', 'zh-TW': '新增筆記' },
        openApp: { zh: '打开 kovra', en: 'Open kovra', 'zh-TW': '開啟 kovra' },
        openAgent: { zh: '打开 Agent', en: 'Open Agent', 'zh-TW': '開啟 Agent' },
        showTrayIcon: { zh: '关闭', en: 'Close', 'zh-TW': '關閉' },
      },
      newNoteWindow: { zh: '新建笔记窗口', en: 'New note window', 'zh-TW': '新增筆記視窗' },
      newNoteAfterPublish: {
        show: { zh: '发布后显示', en: 'Show after publishing', 'zh-TW': '發佈後顯示' },
        close: { zh: '发布后关闭', en: 'Close after publishing', 'zh-TW': '發佈後關閉' },
      },
      autoStart: { zh: '开机启动', en: 'Power on and start', 'zh-TW': '開機啟動' },
      password: { zh: '密码锁', en: 'Password lock', 'zh-TW': '密碼鎖' },
    },
    settings: {
      tabs: {
        memo: { zh: '笔记', en: 'Notes', 'zh-TW': '筆記' },
      },
      wechatInputNotify: { zh: '微信输入提醒', en: 'WeChat input notification', 'zh-TW': '微信輸入提醒' },
    },
  },
})
