/*
 * Greeting with a `{name}` slot, and the sign-out label.
 */
import { defineTexts } from './define'

export default defineTexts('home', {
  greeting: { zh: '你好，{name}', en: 'Hello, {name}', 'zh-TW': '你好，{name}' },
  signOut: { zh: '退出登录', en: 'Sign out', 'zh-TW': '退出登入' },
})
