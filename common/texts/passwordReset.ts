/*
 * Labels, the success message and the two form warnings for resetting a password, handed to
 * defineTexts as the group 'password_reset'.
 */
import { defineTexts } from './define'

/**
 * The Chinese labels for email also offer a mainland phone number, while the English one names
 * only email.
 */
export default defineTexts('password_reset', {
  title: { zh: '重置密码', en: 'Reset Password', 'zh-TW': '重設密碼' },
  email: { zh: '中国大陆手机号，或邮箱 ', en: 'Email', 'zh-TW': '中國大陸手機號碼，或信箱' },
  verify_code: { zh: '验证码 ', en: 'Verify code', 'zh-TW': '驗證碼' },
  password: { zh: '密码 ', en: 'Password', 'zh-TW': '密碼' },
  password_again: { zh: '再次输入密码 ', en: 'Fill password again', 'zh-TW': '再次輸入密碼' },
  done: { zh: '密码重置成功', en: 'Your password is reset', 'zh-TW': '密碼重設成功' },
  warning: {
    not_finished: { zh: '请填完表单 ', en: 'Please finish the form.', 'zh-TW': '請填完表單' },
    password_not_same: {
      zh: '两次输入的密码不一致 ',
      en: 'Oops! The passwords do not match.',
      'zh-TW': '兩次輸入的密碼不一致',
    },
  },
})
