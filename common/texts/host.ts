import { defineTexts } from './define'

/** The menus of the host. The name of the section is as old as the client; translators know it. */
export default defineTexts('electron', {
  menu: {
    application: {
      app: {
        about: { zh: '关于', en: 'About', 'zh-TW': '關於' },
        check_version: { zh: '检查更新', en: 'Check for Updates', 'zh-TW': '檢查更新' },
        hide: { zh: '隐藏 kovra', en: 'Hide kovra', 'zh-TW': '隱藏 kovra' },
        hide_others: { zh: '隐藏其他', en: 'Hide Others', 'zh-TW': '隱藏其他' },
        preferences: { zh: '偏好设置', en: 'Preferences', 'zh-TW': '偏好設置' },
        quit: { zh: '退出', en: 'Quit', 'zh-TW': '退出' },
        services: { zh: '服务', en: 'Services', 'zh-TW': '服務' },
        unhide: { zh: '显示全部', en: 'Show All', 'zh-TW': '顯示全部' },
      },
      edit: {
        copy: { zh: '复制', en: 'Copy', 'zh-TW': '複製' },
        cut: { zh: '剪切', en: 'Cut', 'zh-TW': '剪切' },
        edit: { zh: '编辑', en: 'Edit', 'zh-TW': '編輯' },
        paste: { zh: '粘贴', en: 'Paste', 'zh-TW': '貼上' },
        redo: { zh: '重做', en: 'Redo', 'zh-TW': '重做' },
        select_all: { zh: '全选', en: 'Select All', 'zh-TW': '全選' },
        undo: { zh: '撤销', en: 'Undo', 'zh-TW': '撤銷' },
      },
      file: {
        close: { zh: '关闭', en: 'Close', 'zh-TW': '關閉' },
        file: { zh: '文件', en: 'File', 'zh-TW': '文件' },
        quit: { zh: '退出', en: 'Quit', 'zh-TW': '退出' },
        sync: { zh: '立即同步', en: 'Sync Now', 'zh-TW': '立即同步' },
      },
      help: {
        appRate: { zh: '给 kovra 评分', en: 'Rate kovra', 'zh-TW': '給 kovra 評分' },
        clearCache: { zh: '清理缓存', en: 'Clear Cache', 'zh-TW': '清理快取' },
        feedback: { zh: '反馈', en: 'Feedback', 'zh-TW': '回饋' },
        help: { zh: '帮助', en: 'Help', 'zh-TW': '幫助' },
        learn_more: { zh: '帮助中心', en: 'Help Center', 'zh-TW': '幫助中心' },
        log: { zh: '打开日志', en: 'Log', 'zh-TW': '打開日誌' },
      },
      view: {
        always_on_top: { zh: '置顶窗口', en: 'Top window', 'zh-TW': '置頂窗口' },
        reload: { zh: '刷新', en: 'Reload', 'zh-TW': '刷新' },
        reset_zoom: { zh: '重置缩放', en: 'Reset Zoom', 'zh-TW': '重置縮放' },
        toggle_developer_tools: {
          zh: '切换开发者工具',
          en: 'Toggle Developer Tools',
          'zh-TW': '切換開發者工具',
        },
        toggle_full_screen: { zh: '切换全屏', en: 'Toggle Full Screen', 'zh-TW': '切換全屏' },
        view: { zh: '查看', en: 'View', 'zh-TW': '查看' },
        zoom_in: { zh: '放大', en: 'Zoom In', 'zh-TW': '放大' },
        zoom_out: { zh: '缩小', en: 'Zoom Out', 'zh-TW': '縮小' },
      },
      window: {
        close: { zh: '关闭', en: 'Close', 'zh-TW': '關閉' },
        front: { zh: '全部置顶', en: 'Bring All to Front', 'zh-TW': '全部置頂' },
        minimize: { zh: '最小化', en: 'Minimize', 'zh-TW': '最小化' },
        window: { zh: '窗口', en: 'Window', 'zh-TW': '窗口' },
        zoom: { zh: '缩放', en: 'Zoom', 'zh-TW': '縮放' },
      },
    },
    context: {
      copy: { zh: '复制', en: 'Copy', 'zh-TW': '複製' },
      copyImage: { zh: '复制图片', en: 'Copy Image', 'zh-TW': '複製圖片' },
      copyImageUrl: { zh: '复制图片地址', en: 'Copy Image Url', 'zh-TW': '複製圖片地址' },
      copyLink: { zh: '复制链接', en: 'Copy Link', 'zh-TW': '複製連結' },
      cut: { zh: '剪切', en: 'Cut', 'zh-TW': '剪切' },
      lookUpSelection: { zh: '查找', en: 'Find', 'zh-TW': '查找' },
      paste: { zh: '粘贴', en: 'Paste', 'zh-TW': '貼上' },
      save: { zh: '保存', en: 'Save', 'zh-TW': '保存' },
      saveImage: { zh: '保存图片', en: 'Save Image', 'zh-TW': '保存圖片' },
    },
    tray: {
      agent: { zh: '打开 Agent', en: 'Open Agent', 'zh-TW': '打開 Agent' },
      open: { zh: '打开 kovra ', en: 'Open kovra', 'zh-TW': '打開 kovra ' },
      quit: { zh: '退出', en: 'Quit', 'zh-TW': '退出' },
      settings: { zh: '偏好设置 ', en: 'Preferences', 'zh-TW': '偏好設置 ' },
      show: { zh: '新建笔记', en: 'New MEMO', 'zh-TW': '新建筆記' },
    },
  },
})
