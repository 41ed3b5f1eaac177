import { defineTexts } from './define'

export default defineTexts('components', {
  sheetPages: {
    account: {
      baseInfo: {
        edit: { zh: '修改昵称', en: 'Modify the nickname', 'zh-TW': '修改暱稱' },
        edit_title: { zh: '修改昵称', en: 'Modify the nickname', 'zh-TW': '修改暱稱' },
        edit_placeholder: { zh: '请输入昵称', en: 'Please enter a nickname', 'zh-TW': '請輸入暱稱' },
        storage: { zh: '附件空间', en: 'Attachment storage', 'zh-TW': '附件空間' },
        storageUnknown: {
          zh: '暂时无法获取',
          en: 'Not available now',
          'zh-TW': '暫時無法取得',
        },
        idCopied: {
          zh: '用户ID已复制到剪贴板',
          en: 'User ID copied to the clipboard',
          'zh-TW': '使用者 ID 已複製到剪貼簿',
        },
        idNotCopied: {
          zh: '复制用户ID失败，请手动复制',
          en: 'The user ID could not be copied',
          'zh-TW': '複製使用者 ID 失敗，請手動複製',
        },
        idMissing: { zh: '用户ID不可用', en: 'The user ID is not available', 'zh-TW': '使用者 ID 不可用' },
      },
      settings: {
        header: { zh: '账号设置', en: 'Account Settings', 'zh-TW': '帳號設定' },
        title: { zh: '账号', en: 'Account', 'zh-TW': '帳號' },
        edit: { zh: '修改', en: 'Revise', 'zh-TW': '修改' },
        wx: { zh: '微信', en: 'WeChat', 'zh-TW': '微信' },
        bind: { zh: '绑定', en: 'Bind', 'zh-TW': '綁定' },
        unbind: { zh: '解绑', en: 'Unbind', 'zh-TW': '解除綁定' },
        pwd: { zh: '密码', en: 'Password', 'zh-TW': '密碼' },
      },
      logout: {
        zh: '注销账号并删除所有数据',
        en: 'Delete my account and all related data',
        'zh-TW': '註銷帳號並刪除所有資料',
      },
      service: {
        legal: { zh: '用户协议', en: 'User Agreement', 'zh-TW': '使用者協議' },
        privacy: { zh: '隐私政策', en: 'Privacy Policy', 'zh-TW': '隱私政策' },
      },
      notion: {
        title: { zh: '同步到 Notion', en: 'Sync to Notion', 'zh-TW': '同步到 Notion' },
      },
      dataSync: {
        notion: { zh: '同步', en: 'Sync', 'zh-TW': '同步' },
      },
      dataControl: {
        title: { zh: '标签重建', en: 'Tag rebuild', 'zh-TW': '標籤重建' },
        actionText: { zh: '重建', en: 'Rebuild', 'zh-TW': '重建' },
      },
      testConnectivity: {
        test1: {
          zh: '测试当前设备与 kovra 的连通性',
          en: 'Test the connectivity of current equipment and kovra',
          'zh-TW': '測試目前裝置與 kovra 的連線',
        },
        success: { zh: '服务连接正常', en: 'The server connection is normal', 'zh-TW': '伺服器連線正常' },
        error: {
          zh: '网络异常，请切换网络后重试',
          en: 'Network abnormality, please switch to network and try again',
          'zh-TW': '網路異常，請切換網路後重試',
        },
      },
    },
  },
  account: {
    modifyAccountHint: {
      text: {
        zh: '你的账号是通过 Apple ID 登录创建的，为便于在网页版等其他平台使用，建议修改账号为常用邮箱或手机号，以及设置登录密码。',
        en: 'You are currently logging in with Apple ID. To use kovra on different platforms, please change your account into phone number or email, and set password.',
        'zh-TW':
          '你的帳號是透過 Apple ID 登入建立的，為便於在網頁版等其他平台使用，建議修改帳號為常用信箱或手機號碼，以及設定登入密碼。',
      },
      action: { zh: '点击修改', en: 'Tap to change.', 'zh-TW': '點擊修改' },
    },
  },
  alert: {
    bindAccount: {
      title: { zh: '提示', en: 'Notice', 'zh-TW': '提示' },
      content: {
        zh: '你的账号是通过 Apple ID 登录创建的，还没有设置常用邮箱 / 手机号和密码，请先完成设置。',
        en: 'Your account was created by logging in with Apple ID. You have not yet set a common email address/mobile phone number and password. Please set it up first.',
        'zh-TW': '你的帳號是透過 Apple ID 登入建立的，還沒有設定常用信箱 / 手機號碼和密碼，請先完成設定。',
      },
      confirm: { zh: '设置', en: 'Set up', 'zh-TW': '設定' },
    },
  },
  modifyAccountDialog: {
    title: { zh: '修改账号 / 密码', en: 'Change Account/Password', 'zh-TW': '修改帳號 / 密碼' },
    desc: {
      zh: '修改账号和密码后，各平台都将退出登录，请确认笔记已全部同步。',
      en: 'After changing your account and password, you will be logged out on every platform. Please make sure all your MEMOs are synced.',
      'zh-TW': '修改帳號和密碼後，各平台都將登出，請確認筆記已全部同步。',
    },
    input: {
      new_email: { zh: '新邮箱 / 手机号', en: 'New email/phone number', 'zh-TW': '新信箱 / 手機號碼' },
      new_verify_code: { zh: '验证码', en: 'Verfication code', 'zh-TW': '驗證碼' },
      password: { zh: '新密码', en: 'New password', 'zh-TW': '新密碼' },
      new_password: { zh: '再次输入密码', en: 'Enter password again', 'zh-TW': '再次輸入密碼' },
    },
    action: {
      send_verify_code: { zh: '获取验证码', en: 'Get code', 'zh-TW': '取得驗證碼' },
      confirm: { zh: '确定', en: 'Confirm', 'zh-TW': '確定' },
    },
    wrongPhone: {
      zh: '请输入正确的手机号',
      en: 'Please enter a valid phone number',
      'zh-TW': '請輸入正確的手機號碼',
    },
  },
  masFeedbackPopup: {
    title: { zh: '喜欢 kovra 吗？', en: 'Enjoying kovra?', 'zh-TW': '喜歡 kovra 嗎？' },
    description: {
      zh: '在 App Store 给个评分吧',
      en: 'Rate it on the App Store',
      'zh-TW': '在 App Store 給個評分吧',
    },
    action: { zh: '去评分', en: 'Rate Us', 'zh-TW': '去評分' },
    feedback: { zh: '我有建议', en: 'Send feedback', 'zh-TW': '我有建議' },
  },
})
