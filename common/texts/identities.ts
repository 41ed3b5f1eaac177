import { defineTexts } from './define'

/** What the local service says about signing in through other companies. */
export default defineTexts('identities', {
  unavailable: {
    apple: {
      zh: '本机服务不支持通过 Apple 登录',
      en: 'Sign in with Apple is not available with the service on your machine',
      'zh-TW': '本機服務不支援透過 Apple 登入',
    },
    huawei: {
      zh: '本机服务不支持华为账号',
      en: 'HUAWEI accounts are not available with the service on your machine',
      'zh-TW': '本機服務不支援華為帳號',
    },
  },
  notScanned: { zh: '还没有扫码', en: 'The code has not been scanned yet', 'zh-TW': '還沒有掃碼' },
  codeEnded: {
    zh: '授权已失效，请重新登录',
    en: 'The authorization is no longer valid. Please log in again.',
    'zh-TW': '授權已失效，請重新登入',
  },
  bindingEnded: {
    zh: '绑定已过期，请返回登录页重新开始',
    en: 'The time for binding is over. Please begin again on the login page.',
    'zh-TW': '綁定已過期，請返回登入頁重新開始',
  },
  taken: { zh: '该账号已被绑定', en: 'This account is bound already', 'zh-TW': '此帳號已被綁定' },
  unbound: { zh: '已解除绑定', en: 'Unbound', 'zh-TW': '已解除綁定' },
})
