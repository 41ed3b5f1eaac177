/*
 * Guides the user out of a mismatch between page and local database. Refreshing comes first
 * because it costs nothing; resetting is the last resort, as it loses changes that were not
 * synced.
 */
import { defineTexts } from './define'

export default defineTexts('resetDB', {
  reloadHint: {
    zh: '当前页面版本与本地数据库不一致，请先刷新页面加载新版本。',
    en: 'This page is out of date for the local database. Refresh to load the new version.',
    'zh-TW': '目前頁面版本與本機資料庫不一致，請先重新整理頁面載入新版本。',
  },
  reloadButton: { zh: '刷新页面', en: 'Refresh', 'zh-TW': '重新整理頁面' },
  resetHint: {
    zh: '若刷新后仍无法使用，再重置本地数据库。未同步的改动会丢失。',
    en: "If it still doesn't work after refresh, reset the local database. Unsynced changes will be lost.",
    'zh-TW': '若重新整理後仍無法使用，再重設本機資料庫。尚未同步的變更會遺失。',
  },
  resetButton: { zh: '重置本地数据库', en: 'Reset local database', 'zh-TW': '重設本機資料庫' },
})
