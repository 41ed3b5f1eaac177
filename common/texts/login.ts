/*
 * Contains the wording for logging in by phone number or email and password, and for the extra
 * verification code asked for at a new location. Everything goes to defineTexts under 'login'. The
 * plain form's texts lie at the top, its errors under message, and the code step has its own
 * group, securityVerify, with separate buttons and errors.
 */
import { defineTexts } from './define'

/**
 * The button's path repeats the name, 'login' and then login. resendIn already has the unit, so
 * {seconds} takes a bare number: 42 gives "Resend in 42s". expired sends the user back to log in
 * again, while verifyFailed invites another try, so the two are not interchangeable. session_ended
 * promises that unsynced content is still on the device; that holds only as long as ending a
 * session leaves local data in place.
 */
export default defineTexts('login', {
  account: { zh: '账号登录', en: 'Account login', 'zh-TW': '帳號登入' },
  email: { zh: '手机号 / 邮箱', en: 'Email / Phone Number', 'zh-TW': '手機號碼 / 信箱' },
  password: { zh: '密码', en: 'Password', 'zh-TW': '密碼' },
  login: { zh: '登录', en: 'Log in', 'zh-TW': '登入' },
  forget_password: { zh: '忘记密码', en: 'Forget password', 'zh-TW': '忘記密碼' },
  sign_up_now: { zh: '立即注册', en: 'Sign up', 'zh-TW': '立即註冊' },
  message: {
    fill_email: {
      zh: '请填写手机号码 / 邮箱',
      en: 'Enter your phone number or email',
      'zh-TW': '請填寫手機號碼 / 信箱',
    },
    fill_password: { zh: '请填写密码', en: 'Enter password', 'zh-TW': '請填寫密碼' },
    session_ended: {
      zh: '登录已失效，请重新登录。还没同步的内容都留在这台设备上。',
      en: 'You were signed out. Please log in again: whatever is not synced yet is still on this device.',
      'zh-TW': '登入已失效，請重新登入。還沒同步的內容都留在這台裝置上。',
    },
    login_failed: {
      zh: '登录失败，请稍后再试',
      en: 'Login failed, please try again later',
      'zh-TW': '登入失敗，請稍後再試',
    },
  },
  securityVerify: {
    title: { zh: '安全验证', en: 'Security verification', 'zh-TW': '安全驗證' },
    desc: {
      zh: '系统检测到您的账号在新地点登录，为确认是您本人操作，请输入验证码后登录',
      en: "We noticed a sign-in to your account from a new location. To confirm it's you, enter the verification code to continue.",
      'zh-TW': '系統偵測到您的帳號在新地點登入，為確認是您本人操作，請輸入驗證碼後登入',
    },
    codePlaceholder: { zh: '请输入验证码', en: 'Enter verification code', 'zh-TW': '請輸入驗證碼' },
    sendCode: { zh: '获取验证码', en: 'Send code', 'zh-TW': '取得驗證碼' },
    resendIn: { zh: '{seconds}s 后重发', en: 'Resend in {seconds}s', 'zh-TW': '{seconds}s 後重發' },
    expired: {
      zh: '验证已过期，请重新登录',
      en: 'Verification expired. Please sign in again.',
      'zh-TW': '驗證已過期，請重新登入',
    },
    cancel: { zh: '取消', en: 'Cancel', 'zh-TW': '取消' },
    confirm: { zh: '确定登录', en: 'Sign in', 'zh-TW': '確定登入' },
    verifyFailed: {
      zh: '验证失败，请稍后再试',
      en: 'Verification failed. Please try again.',
      'zh-TW': '驗證失敗，請稍後再試',
    },
  },
})
