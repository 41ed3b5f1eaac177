import { defineTexts } from './define'

/** The agent's management: its setup, its link to WeChat and its points. */
export default defineTexts('agentWeixinPage', {
  scanTitle: { zh: '微信扫码连接 Agent', en: 'Connect Agent with WeChat', 'zh-TW': '微信掃碼連接 Agent' },
  scanTitleApp: { zh: '连接 kovra Agent', en: 'Connect kovra Agent', 'zh-TW': '連接 kovra Agent' },
  subtitle: {
    zh: '在微信里，和记得你的 Agent 对话',
    en: 'Talk with an Agent that remembers you, right in WeChat.',
    'zh-TW': '在微信裡，和記得你的 Agent 對話',
  },
  disclaimer: {
    zh: 'AI 生成可能有误，注意核实',
    en: 'AI-generated content may be inaccurate. Please verify important information.',
    'zh-TW': 'AI 生成可能有誤，注意核實',
  },
  initialization: {
    retry: { zh: '重试初始化', en: 'Retry initialization', 'zh-TW': '重試初始化' },
  },
  weixin: {
    qrcodeAlt: { zh: '微信授权二维码', en: 'WeChat authorization QR code', 'zh-TW': '微信授權 QR 碼' },
    qrcodePreparing: { zh: '正在生成二维码…', en: 'Generating QR code…', 'zh-TW': '正在產生 QR 碼…' },
    qrcodeRefreshesIn: {
      zh: '{time} 后自动刷新',
      en: 'Refreshes automatically in {time}',
      'zh-TW': '{time} 後自動更新',
    },
    qrcodeChecking: {
      zh: '正在确认二维码状态...',
      en: 'Checking QR code status...',
      'zh-TW': '正在確認 QR 碼狀態…',
    },
    qrcodeRefreshed: {
      zh: '二维码已刷新，请重新扫码',
      en: 'QR code refreshed. Please scan again',
      'zh-TW': 'QR 碼已更新，請重新掃碼',
    },
    qrcodeRefreshedApp: {
      zh: '二维码已刷新，请重新保存',
      en: 'QR code refreshed. Please save it again',
      'zh-TW': 'QR 碼已更新，請重新儲存',
    },
    pending: { zh: '等待扫码并确认', en: 'Waiting for you to scan and confirm', 'zh-TW': '等待掃碼並確認' },
    scanned: { zh: '已扫码，等待确认', en: 'Scanned, waiting for confirmation', 'zh-TW': '已掃碼，等待確認' },
    confirmed: { zh: '已授权并绑定', en: 'Authorized and bound', 'zh-TW': '已授權並綁定' },
    expired: { zh: '本次二维码已过期', en: 'This QR code has expired', 'zh-TW': '本次 QR 碼已過期' },
    failed: { zh: '授权失败，请重试', en: 'Authorization failed, please retry', 'zh-TW': '授權失敗，請重試' },
    restartAuthorization: { zh: '重新扫码', en: 'Scan again', 'zh-TW': '重新掃碼' },
    restartAuthorizationApp: { zh: '生成新二维码', en: 'Create a new QR code', 'zh-TW': '產生新的 QR 碼' },
    verifyCodeTitle: {
      zh: '请输入微信显示的数字',
      en: 'Enter the number shown in WeChat',
      'zh-TW': '請輸入微信顯示的數字',
    },
    verifyCodeHint: {
      zh: '输入后继续在微信确认',
      en: 'Then continue the confirmation in WeChat',
      'zh-TW': '輸入後繼續在微信確認',
    },
    verifyCodePlaceholder: { zh: '输入数字', en: 'Enter number', 'zh-TW': '輸入數字' },
    verifyCodeSubmit: { zh: '确认', en: 'Confirm', 'zh-TW': '確認' },
    verifyCodeRequired: {
      zh: '等待输入微信显示的数字',
      en: 'Waiting for the number shown in WeChat',
      'zh-TW': '等待輸入微信顯示的數字',
    },
    verifyCodeInvalid: { zh: '请输入正确的数字', en: 'Enter a valid number', 'zh-TW': '請輸入正確的數字' },
    verifyCodeMismatch: {
      zh: '数字不匹配，请重新输入',
      en: 'That number did not match. Try again',
      'zh-TW': '數字不符，請重新輸入',
    },
    verifyCodeBlockedRetrying: {
      zh: '验证次数过多，正在准备新二维码...',
      en: 'Too many attempts. Preparing a new QR code...',
      'zh-TW': '驗證次數過多，正在準備新的 QR 碼…',
    },
    verifyCodeBlockedRefreshed: {
      zh: '验证次数过多，二维码已刷新，请重新扫码',
      en: 'Too many attempts. The QR code was refreshed; please scan again',
      'zh-TW': '驗證次數過多，QR 碼已更新，請重新掃碼',
    },
    verifyCodeBlockedRefreshedApp: {
      zh: '验证次数过多，二维码已刷新，请重新保存',
      en: 'Too many attempts. The QR code was refreshed; please save it again',
      'zh-TW': '驗證次數過多，QR 碼已更新，請重新儲存',
    },
    waitInitialization: { zh: '先完成初始化', en: 'Finish initialization first', 'zh-TW': '先完成初始化' },
    unbind: { zh: '解绑', en: 'Unbind', 'zh-TW': '解除綁定' },
  },
  scanGuide: {
    summary: {
      zh: '保存二维码，再去微信扫一扫完成连接。',
      en: 'Save the QR code, then open WeChat Scan to connect.',
      'zh-TW': '儲存 QR 碼，再去微信掃一掃完成連接。',
    },
    desktop: {
      zh: '用手机微信扫一扫，扫码后在手机确认',
      en: 'Scan with WeChat on your phone, then confirm there',
      'zh-TW': '用手機微信掃一掃，掃碼後在手機確認',
    },
    save: { zh: '保存二维码', en: 'Save the QR code', 'zh-TW': '儲存 QR 碼' },
    saveHint: {
      zh: '长按上方二维码，或直接截图',
      en: 'Long press the QR code above, or take a screenshot',
      'zh-TW': '長按上方 QR 碼，或直接截圖',
    },
    recognize: { zh: '在微信中识别', en: 'Scan it in WeChat', 'zh-TW': '在微信中識別' },
    openWeixinHint: {
      zh: '从相册选择刚保存的二维码',
      en: 'Choose the saved QR code from your photos',
      'zh-TW': '從相簿選擇剛儲存的 QR 碼',
    },
    openWeixin: { zh: '打开微信扫一扫', en: 'Open WeChat Scan', 'zh-TW': '開啟微信掃一掃' },
    returnHint: {
      zh: '连接完成后回到 kovra，页面会自动更新',
      en: 'Return to kovra when connected; this page updates automatically',
      'zh-TW': '連接完成後回到 kovra，頁面會自動更新',
    },
  },
  entryActions: {
    label: { zh: '选择对话方式', en: 'Choose where to chat', 'zh-TW': '選擇對話方式' },
    bindWeixin: { zh: '绑定微信', en: 'Connect WeChat', 'zh-TW': '綁定微信' },
    returnWeixin: { zh: '回到微信', en: 'Back to WeChat', 'zh-TW': '回到微信' },
    chat: { zh: '开始对话', en: 'Start conversation', 'zh-TW': '開始對話' },
  },
  usage: {
    meterLabel: { zh: 'Agent 当前用量', en: 'Agent current usage', 'zh-TW': 'Agent 目前用量' },
    entitlementPoints: {
      zh: '权益额度： {remaining} / {limit} 点（0 点重置）',
      en: 'Entitlement: {remaining} / {limit} points (resets at 0)',
      'zh-TW': '權益額度： {remaining} / {limit} 點（0 點重置）',
    },
    remainingUnlimited: { zh: '无限量', en: 'Unlimited', 'zh-TW': '無限量' },
    peakPricingNotice: {
      zh: '上游模型 8 月 17 日起价格翻倍，且高峰时段（9:00–12:00、14:00–18:00）倍数更高。我们于 8 月 18 日相应调整了点数消耗，尽量不影响日常使用：非高峰时段和之前基本一致；高峰时段会有所增加。深度对话和定时任务放在其他时段，更划算。',
      en: 'Since Aug 17 the upstream model has doubled its price, with an even higher multiplier during peak hours (9:00–12:00, 14:00–18:00). On Aug 18 we adjusted point costs accordingly, keeping everyday use as close to before as possible: off-peak costs are roughly unchanged, peak-hour costs are higher. Long conversations and scheduled tasks are cheaper outside peak hours.',
      'zh-TW':
        '上游模型 8 月 17 日起價格翻倍，且尖峰時段（9:00–12:00、14:00–18:00）倍數更高。我們於 8 月 18 日相應調整了點數消耗，盡量不影響日常使用：非尖峰時段和之前基本一致；尖峰時段會有所增加。深度對話和定時任務放在其他時段，更划算。',
    },
  },
  error: {
    initializeFailed: {
      zh: '初始化失败，请重试',
      en: 'Initialization failed. Please try again.',
      'zh-TW': '初始化失敗，請重試',
    },
    initStatusFailed: {
      zh: '初始化状态获取失败',
      en: 'Failed to load initialization status',
      'zh-TW': '初始化狀態取得失敗',
    },
    bindingStatusFailed: {
      zh: '绑定状态获取失败',
      en: 'Failed to load binding status',
      'zh-TW': '綁定狀態取得失敗',
    },
    loginStartFailed: {
      zh: '授权二维码获取失败',
      en: 'Failed to start authorization',
      'zh-TW': '授權 QR 碼取得失敗',
    },
    loginStatusFailed: {
      zh: '授权状态查询失败',
      en: 'Failed to query authorization status',
      'zh-TW': '授權狀態查詢失敗',
    },
    sessionKeyMissing: {
      zh: '未获取到会话标识，请重试',
      en: 'Session key is missing, please retry',
      'zh-TW': '未取得工作階段識別碼，請重試',
    },
    unbindFailed: { zh: '解绑失败', en: 'Failed to unbind', 'zh-TW': '解除綁定失敗' },
    bindingInProgress: {
      zh: '绑定正在进行中，请1分钟后再试',
      en: 'Binding is in progress, please try again in 1 minute',
      'zh-TW': '綁定正在進行中，請1分鐘後再試',
    },
  },
})
