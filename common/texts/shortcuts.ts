import { defineTexts } from './define'

export default defineTexts('components', {
  sheetPages: {
    preferences: {
      shortcut: {
        newNote: { zh: '新建笔记窗口', en: 'Added a note window', 'zh-TW': '新增筆記視窗' },
        fastInput: { zh: '快速输入', en: 'Quick input', 'zh-TW': '快速輸入' },
        newLine: { zh: '换行', en: 'Line break', 'zh-TW': '換行' },
        saveNote: { zh: '发布笔记', en: 'Post notes', 'zh-TW': '發佈筆記' },
        agentSend: { zh: '发送 Agent 消息', en: 'Send Agent message', 'zh-TW': '傳送 Agent 訊息' },
        search: { zh: '搜索', en: 'Search', 'zh-TW': '搜尋' },
        enablePasswordLock: { zh: '启用密码锁', en: 'Enable password lock', 'zh-TW': '啟用密碼鎖' },
        toggleSidebar: { zh: '展开 / 收起侧边栏', en: 'Sidebar Expand/Close', 'zh-TW': '展開 / 收起側邊欄' },
        home: { zh: '回到首页', en: 'Back to homepage', 'zh-TW': '回到首頁' },
        reload: { zh: '重新加载页面', en: 'Reload the page', 'zh-TW': '重新載入頁面' },
        toggleKovra: { zh: '显示 / 隐藏 kovra', en: 'Show/Hide kovra', 'zh-TW': '顯示 / 隱藏 kovra' },
        openAgent: { zh: '打开 Agent 窗口', en: 'Open Agent window', 'zh-TW': '開啟 Agent 視窗' },
        openPreferences: { zh: '打开设置', en: 'Open Settings', 'zh-TW': '開啟設定' },
        help: { zh: '显示快捷键概览', en: 'Show shortcut key overview', 'zh-TW': '顯示快速鍵概覽' },
        reset: { zh: '恢复默认设置', en: 'Restore default settings', 'zh-TW': '恢復預設設定' },
      },
    },
    shortcuts: {
      title: { zh: '快捷键指南', en: 'Shortcut keys guide', 'zh-TW': '快速鍵指南' },
      editor: {
        header: { zh: '编辑器', en: 'Editor', 'zh-TW': '編輯器' },
        cuts: {
          undo: { zh: '撤销', en: 'Revoke', 'zh-TW': '復原' },
          copy: { zh: '复制', en: 'Copy', 'zh-TW': '複製' },
          paste: { zh: '粘贴', en: 'Paste', 'zh-TW': '貼上' },
          cut: { zh: '剪切', en: 'Cut', 'zh-TW': '剪下' },
          bold: { zh: '加粗', en: 'Bold', 'zh-TW': '粗體' },
          underline: { zh: '下划线', en: 'Underline', 'zh-TW': '底線' },
          highlight: { zh: '高亮', en: 'Highlight', 'zh-TW': '螢光標記' },
          ul: { zh: '无序列表', en: 'Unordered list', 'zh-TW': '無序清單' },
          ol: { zh: '有序列表', en: 'Ordered list', 'zh-TW': '有序清單' },
        },
      },
      app: {
        header: { zh: '全局', en: 'Global', 'zh-TW': '全域' },
        search: { zh: '搜索', en: 'Search', 'zh-TW': '搜尋' },
        newMemo: { zh: '快速记录', en: 'Quick record', 'zh-TW': '快速記錄' },
        focusInput: { zh: '快速输入', en: 'Quick input', 'zh-TW': '快速輸入' },
        newBlank: { zh: '换行', en: 'Line break', 'zh-TW': '換行' },
        saveMemo: { zh: '发布笔记', en: 'Post notes', 'zh-TW': '發佈筆記' },
        agentSend: { zh: '发送 Agent 消息', en: 'Send Agent message', 'zh-TW': '傳送 Agent 訊息' },
        lock: { zh: '启用密码锁', en: 'Enable password lock', 'zh-TW': '啟用密碼鎖' },
        toggleSidebar: { zh: '收起 / 展开侧边栏', en: 'Shrink/expand sidebar', 'zh-TW': '收起 / 展開側邊欄' },
        refresh: { zh: '刷新页面', en: 'Refresh the page', 'zh-TW': '重新整理頁面' },
        home: { zh: '回到首页', en: 'Back to homepage', 'zh-TW': '回到首頁' },
        setting: { zh: '打开设置', en: 'Open Settings', 'zh-TW': '開啟設定' },
        open: { zh: '显示 / 隐藏 kovra', en: 'Display/hide kovra', 'zh-TW': '顯示 / 隱藏 kovra' },
        shortcuts: { zh: '快捷键概览', en: 'Shortcut key overview', 'zh-TW': '快速鍵概覽' },
      },
    },
  },
  shortcut: {
    close: { zh: '移除快捷键', en: 'Remove shortcut keys', 'zh-TW': '移除快速鍵' },
  },
})
