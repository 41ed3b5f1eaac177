import { defineTexts } from './define'

/** What memos can be narrowed to by what they hold. */
export default defineTexts('sidebar', {
  memo_submenu: {
    no_tag: { zh: '无标签', en: 'No Tag', 'zh-TW': '無標籤' },
    with_image: { zh: '有图片', en: 'With Image', 'zh-TW': '有圖片' },
    with_video: { zh: '有视频', en: 'With Video', 'zh-TW': '有影片' },
    with_link: { zh: '有链接', en: 'With Link', 'zh-TW': '有連結' },
    with_voice: { zh: '有语音', en: 'With Voice', 'zh-TW': '有語音' },
  },
})
