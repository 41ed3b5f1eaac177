import { defineTexts } from './define'

export default defineTexts('pages', {
  Account: {
    account_dialog: {
      title: { zh: '修改账号', en: 'Change account', 'zh-TW': '修改帳號' },
      step1: {
        intro: {
          zh: '当前账号是 <strong>{email}</strong>。请输入登录密码进行验证',
          en: 'Your account is <strong>{email}</strong>. Please enter your password to verify it.',
          'zh-TW': '目前帳號是 <strong>{email}</strong>。請輸入登入密碼進行驗證',
        },
        old_verify_code_placeholder: {
          zh: '请输入登录密码',
          en: 'Please enter your password',
          'zh-TW': '請輸入登入密碼',
        },
      },
      step2: {
        intro: {
          zh: '请输入新的邮箱，我们会向它发送验证码。',
          en: 'Please enter a new email and we will send you a verification code.',
          'zh-TW': '請輸入新的信箱，我們會向它寄送驗證碼。',
        },
        new_email_placeholder: { zh: '请输入新邮箱', en: 'Please enter new email', 'zh-TW': '請輸入新信箱' },
        empty: {
          zh: '请输入有效的邮箱地址',
          en: 'Please enter a valid email address',
          'zh-TW': '請輸入有效的信箱地址',
        },
      },
      step3: {
        intro: {
          zh: '我们刚刚向 <strong>{email}</strong> 发送了临时验证码。',
          en: 'We just sent you a temporary verification code to <strong>{email}</strong>.',
          'zh-TW': '我們剛剛向 <strong>{email}</strong> 寄送了臨時驗證碼。',
        },
        new_verify_code_placeholder: {
          zh: '请输入验证码',
          en: 'Enter verification code',
          'zh-TW': '請輸入驗證碼',
        },
      },
      forget_password: { zh: '忘记密码', en: 'Forget the password', 'zh-TW': '忘記密碼' },
      submit: { zh: '提交', en: 'Submit', 'zh-TW': '提交' },
    },
    password_dialog: {
      title: { zh: '修改密码', en: 'Change password', 'zh-TW': '修改密碼' },
      tips: {
        zh: '修改后各平台都需要重新登录，请确认笔记已同步完成。',
        en: 'After modification, you need to log in again on each platform. Please confirm that the Memos have been synchronized.',
        'zh-TW': '修改後各平台都需要重新登入，請確認筆記已同步完成。',
      },
      old_password: { zh: '当前密码', en: 'Current password', 'zh-TW': '目前密碼' },
      new_password: {
        zh: '新密码（至少 6 位）',
        en: 'New password (at least 6 digits)',
        'zh-TW': '新密碼（至少 6 位）',
      },
      new_password_repeat: { zh: '确认新密码', en: 'Confirm new password', 'zh-TW': '確認新密碼' },
      forget_password: { zh: '忘记旧密码', en: 'Forgot old password', 'zh-TW': '忘記舊密碼' },
      submit: { zh: '提交', en: 'Submit', 'zh-TW': '提交' },
    },
    destroy_dialog: {
      title: { zh: '注销账号', en: 'Delete account', 'zh-TW': '註銷帳號' },
      warning: {
        zh: '此操作无法撤销。\n你的账号及相关数据将被永久删除。\n如需继续，请填写账号和密码。',
        en: 'This operation cannot be undone.\nYour account and related data will be deleted permanently.\nTo continue, please fill in your account and password.',
        'zh-TW': '此操作無法撤銷。\n你的帳號及相關資料將被永久刪除。\n如需繼續，請填寫帳號和密碼。',
      },
      account: { zh: '账号', en: 'Account', 'zh-TW': '帳號' },
      password: { zh: '密码', en: 'Password', 'zh-TW': '密碼' },
      submit: { zh: '永久删除', en: 'Delete permanently', 'zh-TW': '永久刪除' },
    },
    password_mode: {
      off: { zh: '未开启', en: 'Passcode Not activated', 'zh-TW': '未開啟' },
      one_time: { zh: '1 分钟后锁定', en: 'Locked after 1 minute', 'zh-TW': '1 分鐘後鎖定' },
      three_times: { zh: '3 分钟后锁定', en: 'Locked after 3 minutes', 'zh-TW': '3 分鐘後鎖定' },
      five_times: { zh: '5 分钟后锁定', en: 'Locked after 5 minutes', 'zh-TW': '5 分鐘後鎖定' },
      refresh: { zh: '每次刷新后锁定', en: 'Locked after each refresh', 'zh-TW': '每次重新整理後鎖定' },
      close_window: {
        zh: '关闭窗口后锁定',
        en: 'Locked after closing the window',
        'zh-TW': '關閉視窗後鎖定',
      },
      tips: { zh: '请输入账号密码', en: 'Enter Account Passcode', 'zh-TW': '請輸入帳號密碼' },
      unlock: { zh: '解锁', en: 'Unlock', 'zh-TW': '解鎖' },
      password_error: {
        zh: '密码不对，请确认',
        en: 'Wrong password, please try again',
        'zh-TW': '密碼不對，請確認',
      },
      touch_id_unlock: {
        zh: '使用 Touch ID 解锁',
        en: 'Unlock with Touch ID',
        'zh-TW': '使用 Touch ID 解鎖',
      },
      touch_id_unlocking: { zh: '验证中', en: 'Verifying', 'zh-TW': '驗證中' },
      touch_id_keychain_miss: {
        zh: '没能从钥匙串读取密码，请先用账号密码解锁一次。',
        en: 'Could not read the password from the keychain. Please unlock once with your account password.',
        'zh-TW': '無法從鑰匙圈讀取密碼，請先用帳號密碼解鎖一次。',
      },
    },
    hotkey: {
      info: {
        zh: '快捷键不支持设置为单键，请输入组合键',
        en: 'The shortcut key does not support setting as a single key, please enter the key combination',
        'zh-TW': '快速鍵不支援設定為單鍵，請輸入組合鍵',
      },
      info1: { zh: '不支持该按键', en: 'The key is not supported', 'zh-TW': '不支援該按鍵' },
    },
    networkDebug: { zh: '网络调试', en: 'Network debug', 'zh-TW': '網路偵錯' },
  },
  Hotkey: {
    placeholder_empty: { zh: '未设置', en: 'Not set', 'zh-TW': '未設定' },
    placeholder: { zh: '现在按下快捷键', en: 'Now press the keyboard key', 'zh-TW': '現在按下快速鍵' },
    hotkeyAlreadyBind: {
      zh: '快捷键已被绑定',
      en: 'This shortcut key has been bound',
      'zh-TW': '快速鍵已被綁定',
    },
    belongsToTexts: {
      zh: '写字时要用到这个键，请换一个组合键',
      en: 'You need this key for writing. Please choose another combination.',
      'zh-TW': '寫字時要用到這個鍵，請換一個組合鍵',
    },
    refused: {
      zh: '{key} 已被系统或其他程序占用，请换一个',
      en: '{key} is taken by the system or another program. Please choose another one.',
      'zh-TW': '{key} 已被系統或其他程式佔用，請換一個',
    },
    taken: {
      zh: '{keys} 已被系统或其他程序占用，在其他程序中不起作用。',
      en: 'The system or another program holds {keys}, so that does nothing outside kovra.',
      'zh-TW': '{keys} 已被系統或其他程式佔用，在其他程式中不起作用。',
    },
    unheard: {
      zh: '此桌面不允许程序监听全局按键，新建笔记窗口、显示 kovra 和打开 Agent 的快捷键只在 kovra 中有效。',
      en: 'This desktop lets no program listen for keys, so those for a new note, kovra and the agent work only within kovra.',
      'zh-TW':
        '此桌面不允許程式監聽全域按鍵，新增筆記視窗、顯示 kovra 和開啟 Agent 的快速鍵只在 kovra 中有效。',
    },
    agentSendCannotBeEmpty: {
      zh: '发送 Agent 消息快捷键不能为空',
      en: 'Send Agent message: the shortcut key cannot be empty',
      'zh-TW': '傳送 Agent 訊息快速鍵不能為空',
    },
    reset: { zh: '恢复默认快捷键？', en: 'Restore the default shortcut keys?', 'zh-TW': '恢復預設快速鍵？' },
    resetConfirm: {
      zh: '所有快捷键都将恢复为 kovra 默认设置',
      en: 'All shortcut keys will be restored to kovra default settings',
      'zh-TW': '所有快速鍵都將恢復為 kovra 預設設定',
    },
    confirm: { zh: '恢复', en: 'Recover', 'zh-TW': '恢復' },
    resetSuccess: { zh: '快捷键已恢复默认', en: 'Shortcuts: Restored default', 'zh-TW': '快速鍵已恢復預設' },
  },
})
