/*
 * Tells the user that the local service cannot recognize speech.
 */
import { defineTexts } from './define'

export default defineTexts('voiceService', {
  cannotHear: {
    zh: '本地服务无法识别语音',
    en: 'The local service cannot recognize speech.',
    'zh-TW': '本機服務無法識別語音',
  },
})
