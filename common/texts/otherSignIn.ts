/*
 * Texts in three languages for signing in through WeChat, HUAWEI or Apple, and for the step that
 * ties such a sign-in to an account. After a first sign-in the wording offers two ways on, binding
 * an existing account or registering a new one, with a further set for an account that is bound
 * already.
 */
import { defineTexts } from './define'

/**
 * The endings of the login_with_ keys (wechat, huawei, apple) return as the keys of bind.first, so
 * another provider needs an entry in both places.
 */
export default defineTexts('login', {
  login_with_wechat: { zh: '使用微信登录', en: 'Log in using WeChat', 'zh-TW': '使用微信登入' },
  login_with_huawei: { zh: '使用华为登录', en: 'Log in with HUAWEI', 'zh-TW': '使用華為登入' },
  login_with_apple: { zh: '通过 Apple 登录', en: 'Sign in with Apple', 'zh-TW': '透過 Apple 登入' },
  savedAccounts: { zh: '已保存的账号', en: 'Saved accounts', 'zh-TW': '已儲存的帳號' },
  accountBind: { zh: '账号绑定', en: 'Account binding', 'zh-TW': '帳號綁定' },
  message: {
    wx_login_timeout: {
      zh: '二维码已经失效，请重新点击微信登录',
      en: 'The QR code has expired, please click on WeChat to log in again',
      'zh-TW': 'QR 碼已經失效，請重新點擊微信登入',
    },
  },
  bind: {
    confirm: { zh: '确定', en: 'Confirm', 'zh-TW': '確定' },
    first: {
      wechat: { zh: '首次使用微信登录', en: 'First login with WeChat', 'zh-TW': '首次使用微信登入' },
      huawei: { zh: '首次使用华为登录', en: 'First login with HUAWEI', 'zh-TW': '首次使用華為登入' },
      apple: { zh: '首次使用 Apple 登录', en: 'First login with Apple', 'zh-TW': '首次使用 Apple 登入' },
    },
    choose: {
      zh: '请选择绑定已有账号或注册新账号',
      en: 'Bind an account that you have, or register a new one',
      'zh-TW': '請選擇綁定已有帳號或註冊新帳號',
    },
    existing: { zh: '绑定已有账号', en: 'Bind my account', 'zh-TW': '綁定已有帳號' },
    register: { zh: '注册新账号', en: 'Register', 'zh-TW': '註冊新帳號' },
    taken: { zh: '该账号已被绑定', en: 'This account is bound already', 'zh-TW': '此帳號已被綁定' },
    takenText: {
      zh: '请更换其他账号进行绑定，或注册新账号',
      en: 'Bind another account, or register a new one',
      'zh-TW': '請更換其他帳號進行綁定，或註冊新帳號',
    },
    other: { zh: '绑定其他账号', en: 'Bind another account', 'zh-TW': '綁定其他帳號' },
  },
})
