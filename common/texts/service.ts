import { defineTexts } from './define'

/** What the local service says to the user. */
export default defineTexts('service', {
  request: {
    unsigned: {
      zh: '请求签名不正确，请更新客户端',
      en: 'The request is not signed correctly. Please update the app.',
      'zh-TW': '請求簽名不正確，請更新用戶端',
    },
    signIn: {
      zh: '登录已失效，请重新登录',
      en: 'Your session has ended. Please log in again.',
      'zh-TW': '登入已失效，請重新登入',
    },
  },
  signIn: {
    wrongCaptcha: {
      zh: '图形验证码不正确，请换一张再试',
      en: 'The captcha is not right. Please try another one.',
      'zh-TW': '圖形驗證碼不正確，請換一張再試',
    },
    wrongPassword: {
      zh: '账号或密码不正确',
      en: 'Wrong account or password',
      'zh-TW': '帳號或密碼不正確',
    },
  },
  account: {
    noAddress: {
      zh: '请填写有效的邮箱或手机号',
      en: 'Please enter a valid email address or phone number',
      'zh-TW': '請填寫有效的信箱或手機號碼',
    },
    shortPassword: {
      zh: '密码至少需要 6 个字符',
      en: 'The password needs at least 6 characters',
      'zh-TW': '密碼至少需要 6 個字元',
    },
    taken: {
      zh: '该账号已注册，请直接登录',
      en: 'This account exists already. Please log in.',
      'zh-TW': '此帳號已註冊，請直接登入',
    },
    unknown: {
      zh: '没有找到该账号',
      en: 'There is no such account',
      'zh-TW': '找不到此帳號',
    },
    wrongCode: {
      zh: '验证码不正确或已过期，请重新获取',
      en: 'The code is wrong or no longer valid. Please get a new one.',
      'zh-TW': '驗證碼不正確或已過期，請重新取得',
    },
    wrongPassword: { zh: '密码不正确', en: 'Wrong password', 'zh-TW': '密碼不正確' },
    passwordsDiffer: {
      zh: '两次输入的密码不一致',
      en: 'The passwords do not match',
      'zh-TW': '兩次輸入的密碼不一致',
    },
    saved: { zh: '已保存', en: 'Saved', 'zh-TW': '已儲存' },
    destroyed: { zh: '账号已注销', en: 'The account is deleted', 'zh-TW': '帳號已註銷' },
    signedOut: { zh: '已退出登录', en: 'Logged out', 'zh-TW': '已登出' },
  },
  newDevice: {
    ended: {
      zh: '验证已过期，请重新登录',
      en: 'Verification expired. Please sign in again.',
      'zh-TW': '驗證已過期，請重新登入',
    },
  },
  start: {
    trialAccount: {
      zh: '为你建好了一个试用账号：\n\n  账号  {email}\n  密码  {password}\n\n请记下密码，它只显示这一次。\n想直接开始写自己的笔记，请在登录页点「立即注册」：自己的账号从空白开始。\n',
      en: 'An account to try is ready:\n\n  Account   {email}\n  Password  {password}\n\nNote the password down: it is shown only this once.\nFor your own memos, choose "Sign up" on the login page: an account of your own begins empty.\n',
      'zh-TW':
        '為你建好了一個試用帳號：\n\n  帳號  {email}\n  密碼  {password}\n\n請記下密碼，它只顯示這一次。\n想直接開始寫自己的筆記，請在登入頁點「立即註冊」：自己的帳號從空白開始。\n',
    },
  },
  mail: {
    subject: { zh: '你的验证码', en: 'Your verification code', 'zh-TW': '你的驗證碼' },
    text: {
      zh: '验证码：{code}\n{minutes} 分钟内有效。如果不是你本人操作，请忽略。',
      en: 'Your code: {code}\nIt is valid for {minutes} minutes. If you did not ask for it, ignore this mail.',
      'zh-TW': '驗證碼：{code}\n{minutes} 分鐘內有效。如果不是你本人操作，請忽略。',
    },
    tooManyTries: {
      zh: '验证码输错太多次了，请十分钟后再试',
      en: 'Too many wrong codes. Please try again in ten minutes.',
      'zh-TW': '驗證碼輸錯太多次了，請十分鐘後再試',
    },
    sent: {
      zh: '本机服务不发送邮件，验证码在这个文件夹里： {place}',
      en: 'This service runs on your machine and sends no mail. Find the code in {place}',
      'zh-TW': '本機服務不寄送郵件，驗證碼在這個資料夾裡： {place}',
    },
  },
  file: {
    missing: { zh: '没有找到附件', en: 'The attachment was not found', 'zh-TW': '找不到附件' },
    notUploaded: {
      zh: '文件没有上传完，请重新上传',
      en: 'The file did not arrive whole. Please upload it again.',
      'zh-TW': '檔案沒有上傳完，請重新上傳',
    },
  },
  weChat: {
    unavailable: {
      zh: '本机服务不支持微信',
      en: 'WeChat is not available with the service on your machine',
      'zh-TW': '本機服務不支援微信',
    },
  },
})
