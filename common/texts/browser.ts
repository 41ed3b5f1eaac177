import { defineTexts } from './define'

/** What only a browser shows. */
export default defineTexts('launchApp', {
  bottom: { btn: { zh: '打开 App', en: 'Open App', 'zh-TW': '打開 App' } },
  stage: {
    zh: '当前为内测版，新功能会先发布至此，数据与正式版互通。如遇问题，请在内测群反馈。',
    en: 'This is the beta: new features arrive here first, and your data is shared with the regular version. Please report problems in the beta group.',
    'zh-TW': '目前為內測版，新功能會先發布至此，資料與正式版互通。如遇問題，請在內測群回報。',
  },
})
