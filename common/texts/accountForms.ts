import { defineTexts } from './define'

/** What the forms say that sign in, register or set a new password. */
export default defineTexts('accountForms', {
  showPassword: { zh: '显示密码', en: 'Show password', 'zh-TW': '顯示密碼' },
  hidePassword: { zh: '隐藏密码', en: 'Hide password', 'zh-TW': '隱藏密碼' },
  slow: {
    zh: '服务响应较慢，请稍候',
    en: 'The service takes longer than usual. Please wait.',
    'zh-TW': '服務回應較慢，請稍候',
  },
})
