import { defineTexts } from './define'

export default defineTexts('appHeader', {
  pin: { zh: '窗口置顶', en: 'Keep on top', 'zh-TW': '視窗置頂' },
  unpin: { zh: '取消置顶', en: 'No longer keep on top', 'zh-TW': '取消置頂' },
  more: {
    label: { zh: '更多', en: 'More', 'zh-TW': '更多' },
    box: {
      online: { text: { zh: '反馈问题', en: 'Send feedback', 'zh-TW': '回報問題' } },
      short: { text: { zh: '快捷键', en: 'Hotkeys', 'zh-TW': '快速鍵' } },
    },
  },
  version: { zh: '当前版本 {version}', en: 'Version {version}', 'zh-TW': '目前版本 {version}' },
})
