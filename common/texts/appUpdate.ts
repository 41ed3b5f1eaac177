/*
 * Words the course of an app update: checking, nothing new, downloading, ready to install, or
 * failed with a way to download by hand. The reader's code picks the state by key, as in
 * t('pages.appUpdateModal.checking').
 */
import { defineTexts } from './define'

/**
 * The section "pages" is shared with earlierHeader.ts. Groups of one name merge, but a text
 * claimed by both makes messagesOf throw.
 */
export default defineTexts('pages', {
  appUpdateModal: {
    title: { zh: '新版更新日志', en: 'Release Memos', 'zh-TW': '新版更新日誌' },
    noUpdate: { zh: '当前为最新版本', en: 'kovra is up to date', 'zh-TW': '當前為最新版本' },
    checking: { zh: '正在检查更新…', en: 'Checking for updates…', 'zh-TW': '正在檢查更新…' },
    checkFailed: { zh: '检查更新失败', en: 'The check for updates failed', 'zh-TW': '檢查更新失敗' },
    retry: { zh: '重试', en: 'Try again', 'zh-TW': '重試' },
    install: { zh: '重启并安装', en: 'Restart and install', 'zh-TW': '重啟並安裝' },
    download: { zh: '下载新版', en: 'Download new version', 'zh-TW': '下載新版' },
    downloading: { zh: '下载中', en: 'Downloading', 'zh-TW': '下載中' },
    close: { zh: '关闭', en: 'Close', 'zh-TW': '關閉' },
    updateError: {
      zh: '更新失败，前往下载最新版本',
      en: 'Update failed, go to download the latest version',
      'zh-TW': '更新失敗，前往下載最新版本',
    },
  },
})
