/*
 * Asks before the cache is cleared, since the user must log in again afterwards.
 */
import { defineTexts } from './define'

export default defineTexts('app', {
  update: {
    tip: { zh: '提示', en: 'Notice', 'zh-TW': '提示' },
  },
  clearCache: {
    zh: '清理缓存后需要重新登录，确定要清理吗？',
    en: 'You will have to log in again after the cache was cleared. Clear it?',
    'zh-TW': '清理快取後需要重新登入，確定要清理嗎？',
  },
})
