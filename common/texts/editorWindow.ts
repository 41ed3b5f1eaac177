import { defineTexts } from './define'

/** What the editor says about moving a text to a window of its own. */
export default defineTexts('floatWindow', {
  draftCount: { zh: '草稿 · {count}', en: 'Draft · {count}', 'zh-TW': '草稿 · {count}' },
  transferFailed: {
    zh: '未能完成窗口交接，原内容已保留，请稍后重试',
    en: 'Window transfer could not finish. Your original content is still here. Please try again.',
    'zh-TW': '未能完成視窗交接，原內容已保留，請稍後重試',
  },
})
