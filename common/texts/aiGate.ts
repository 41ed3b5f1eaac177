/*
 * Says that AI features are off and offers to turn them on.
 */
import { defineTexts } from './define'

export default defineTexts('aiMasterSwitch', {
  disabledSnackbar: { zh: 'AI 功能已关闭', en: 'AI features are turned off', 'zh-TW': 'AI 功能已關閉' },
  goEnable: { zh: '去开启', en: 'Turn on', 'zh-TW': '去開啟' },
})
