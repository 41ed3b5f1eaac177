import { defineTexts } from './define'

/** In the panel of the main window's header on macOS. */
export default defineTexts('web_app', {
  tips: {
    checkUpdate: { zh: '检查更新', en: 'Check for Updates', 'zh-TW': '檢查更新' },
    update: { zh: '新版本已下载', en: 'A new version is downloaded', 'zh-TW': '新版本已下載' },
    updateAction: { zh: '重启并安装', en: 'Restart and install', 'zh-TW': '重啟並安裝' },
  },
})
