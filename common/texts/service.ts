import { defineTexts } from './define'

/** What the local service says to the user. */
export default defineTexts('service', {
  request: {
    unsigned: {
      zh: '请求签名不正确，请更新客户端',
      en: 'The request is not signed correctly. Please update the client.',
      'zh-TW': '請求簽名不正確，請更新用戶端',
    },
    signIn: {
      zh: '登录已失效，请重新登录',
      en: 'Your session has ended. Please sign in again.',
      'zh-TW': '登入已失效，請重新登入',
    },
  },
  signIn: {
    wrongCaptcha: {
      zh: '图形验证码不正确，请重新输入',
      en: 'The captcha is not right. Please try the new one.',
      'zh-TW': '圖形驗證碼不正確，請重新輸入',
    },
    wrongPassword: {
      zh: '账号或密码不正确',
      en: 'Wrong account or password',
      'zh-TW': '帳號或密碼不正確',
    },
  },
})
