/*
 * Pairs each short notice about an update with the action it offers: ready with restarting, failed
 * with a manual download, done with the release notes. A separate warning covers a restart while
 * memos are still unsynced.
 */
import { defineTexts } from './define'

/**
 * The English "restart" begins with a space, which fillText keeps, so it can directly follow
 * updateTip: "New version is ready Click to restart".
 */
export default defineTexts('components', {
  appUpdateTip: {
    updateTip: { zh: '新版本已准备就绪', en: 'New version is ready', 'zh-TW': '新版本已準備就緒' },
    restart: { zh: '点击重启安装', en: ' Click to restart', 'zh-TW': '點擊重啟安裝' },
    updateError: { zh: '更新失败', en: 'Update failed', 'zh-TW': '更新失敗' },
    manualDownload: {
      zh: '点击下载最新版本',
      en: 'Click to download the latest version',
      'zh-TW': '點擊下載最新版本',
    },
    updated: { zh: '已升级至最新版', en: 'kovra updated!', 'zh-TW': '已升級至最新版' },
    info: { zh: '查看更新日志', en: "What's new", 'zh-TW': '查看更新日誌' },
  },
  update: {
    installTips: {
      content: {
        zh: '当前有 Memo 内容未完成同步，重启客户端可能会导致内容丢失，请等待完成同步后再重启。',
        en: 'There is currently Memo content that has not been synchronized. Restarting the client may result in content loss. Please wait until synchronization is completed before restarting.',
        'zh-TW': '當前有 Memo 內容未完成同步，重啟客戶端可能會導致內容丟失，請等待完成同步後再重啟。',
      },
    },
  },
})
