/*
 * Provides the labels, consent line and warnings of the sign-up form, registered as the group
 * 'register'. The warnings cover fields left empty, a password with unsupported characters, two
 * passwords that differ, and terms not agreed to.
 */
import { defineTexts } from './define'

/**
 * The consent line is cut into pieces under privacy, so the two document names stand apart from
 * the words around them. In order, append_text, text1, and_text and text2 give 'I have read and
 * agree with User terms & Privacy policy'. The spaces at the edges of the English pieces are part
 * of that sentence, and trimming them would run the words together.
 */
export default defineTexts('register', {
  title: { zh: '账号注册', en: 'Sign up', 'zh-TW': '帳號註冊' },
  form: {
    email: { zh: '中国大陆手机号，或邮箱', en: 'Email', 'zh-TW': '中國大陸手機號碼，或信箱' },
    verify_code: { zh: '验证码', en: 'Verify code', 'zh-TW': '驗證碼' },
    send_verify_code: { zh: '获取验证码', en: 'Send code', 'zh-TW': '取得驗證碼' },
    nickname: { zh: '昵称', en: 'Nickname', 'zh-TW': '暱稱' },
    password: { zh: '密码', en: 'Password', 'zh-TW': '密碼' },
    password_again: { zh: '再次输入密码', en: 'Fill password again', 'zh-TW': '再次輸入密碼' },
    submit: { zh: '确定', en: 'Confirm', 'zh-TW': '確定' },
    login: { zh: '返回登录', en: 'Log in', 'zh-TW': '返回登入' },
    privacy: {
      append_text: {
        zh: '我已阅读并同意遵守',
        en: 'I have read and agree with ',
        'zh-TW': '我已閱讀並同意遵守',
      },
      text1: { zh: '用户协议', en: 'User terms', 'zh-TW': '使用者協議' },
      and_text: { zh: ' 和 ', en: ' & ', 'zh-TW': ' 和 ' },
      text2: { zh: '隐私协议', en: 'Privacy policy', 'zh-TW': '隱私協議' },
    },
    warning: {
      password_not_same: {
        zh: '两次输入的密码不一致',
        en: 'Oops! The passwords do not match.',
        'zh-TW': '兩次輸入的密碼不一致',
      },
      email_needed: { zh: '请填写邮箱或手机号', en: 'Please fill email.', 'zh-TW': '請填寫信箱或手機號碼' },
      nickname_needed: { zh: '请填写昵称', en: 'Please fill nickname.', 'zh-TW': '請填寫暱稱' },
      password_needed: { zh: '请填写密码', en: 'Please fill password.', 'zh-TW': '請填寫密碼' },
      password_format: {
        zh: '仅支持数字、字母、下划线及标点符号',
        en: 'Only supports numbers, letters, underscores and punctuation marks',
        'zh-TW': '僅支援數字、字母、底線及標點符號',
      },
      verify_code_needed: {
        zh: '请填写验证码',
        en: 'Please fill verification code.',
        'zh-TW': '請填寫驗證碼',
      },
      terms_need_agree: {
        zh: '请同意用户协议和隐私协议',
        en: 'Please agree with user terms & privacy policy.',
        'zh-TW': '請同意使用者協議和隱私協議',
      },
    },
  },
})
