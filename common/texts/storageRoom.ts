/*
 * Words a notice about low browser storage in three languages: what is wrong, where to read how to
 * clear the cache, and the answer to give once that is done.
 */
import { defineTexts } from './define'

/**
 * The video texts use this same section and the same message group, so a name used in both would
 * put two texts at one path under koeditor.message.
 */
export default defineTexts('koeditor', {
  message: {
    estimated_quota_not_available_title: {
      zh: '浏览器缓存空间不足',
      en: 'Low browser cache space!',
      'zh-TW': '瀏覽器快取空間不足',
    },
    estimated_quota_not_available_content: {
      zh: '浏览器缓存空间不足，需要清理后方可继续使用。',
      en: 'Your browser is running low on cache space.',
      'zh-TW': '瀏覽器快取空間不足，需要清理後方可繼續使用。',
    },
    estimated_quota_not_available_help: {
      zh: '点此查看如何清理缓存',
      en: 'Click here to see how to clear the cache',
      'zh-TW': '點此查看如何清理快取',
    },
    estimated_quota_not_available_confirm: { zh: '已经清理完成', en: 'Retry Now', 'zh-TW': '已經清理完成' },
  },
})
