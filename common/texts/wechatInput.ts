/*
 * Words the link between an account and WeChat: scanning a QR code to log in or to bind the
 * service account, viewing what was sent from there, choosing whether to be reminded, and
 * unbinding. The guide follows the order that the user has to keep, since messages appear here
 * only after binding. The question before unbinding names both things that stop working, login and
 * input.
 */
import { defineTexts } from './define'

/**
 * success and success_off confirm the two choices in setting.option, on and off, so each belongs
 * to one of them. code.login and code.bind are different instructions for a QR code and cannot
 * stand in for each other, while code.expired goes with code.refresh, the offer of a new one.
 * guide.title tells the user to scan, but guide.narrowTitle asks for the binding without
 * mentioning a scan.
 */
export default defineTexts('wechatInput', {
  setting: {
    title: { zh: '消息提醒', en: 'Reminder', 'zh-TW': '訊息提醒' },
    description: {
      zh: '通过微信发送笔记后，推送成功提醒',
      en: 'Send memo via WeChat, push success alert',
      'zh-TW': '透過微信傳送筆記後，推送成功提醒',
    },
    option: {
      on: { zh: '每次都提醒', en: 'Remind every time', 'zh-TW': '每次都提醒' },
      off: { zh: '不提醒', en: "Don't remind", 'zh-TW': '不提醒' },
    },
    success: { zh: '微信发布后将会提醒', en: 'WeChat post-release reminder', 'zh-TW': '微信發佈後將會提醒' },
    success_off: {
      zh: '微信发布后不再提醒',
      en: 'No more reminders after publishing on WeChat',
      'zh-TW': '微信發佈後不再提醒',
    },
  },
  empty: {
    zh: '给 kovra 微信服务号发送任意消息，即可在此查看',
    en: 'Send any message to the kovra WeChat service account, you can view it here',
    'zh-TW': '給 kovra 微信服務號傳送任意訊息，即可在此查看',
  },
  unbind: {
    zh: '解绑微信后，微信登录和微信输入功能都将失效，确定解绑吗？',
    en: 'After unbinding WeChat, the WeChat login and WeChat input functions will become invalid. Are you sure you want to unbind?',
    'zh-TW': '解除綁定微信後，微信登入和微信輸入功能都將失效，確定解除綁定嗎？',
  },
  code: {
    label: { zh: '微信二维码', en: 'QR code for WeChat', 'zh-TW': '微信 QR 碼' },
    login: {
      zh: '请使用微信扫码登录',
      en: 'Please use WeChat to scan the QR code to log in',
      'zh-TW': '請使用微信掃碼登入',
    },
    bind: {
      zh: '请扫码绑定 kovra 微信服务号后使用',
      en: 'Please scan the code to bind the kovra WeChat service account and use it',
      'zh-TW': '請掃碼綁定 kovra 微信服務號後使用',
    },
    expired: { zh: '二维码已失效', en: 'The QR code has expired', 'zh-TW': 'QR 碼已失效' },
    refresh: { zh: '刷新二维码', en: 'Get a new one', 'zh-TW': '重新整理 QR 碼' },
  },
  guide: {
    title: { zh: '扫码绑定微信', en: 'Scan QR code to bind WeChat', 'zh-TW': '掃碼綁定微信' },
    narrowTitle: {
      zh: '请先绑定 kovra 微信服务号',
      en: 'Please bind the kovra WeChat service account first',
      'zh-TW': '請先綁定 kovra 微信服務號',
    },
    text: {
      zh: '绑定后，给服务号发送任意消息，即可同步到这里',
      en: 'After binding, send any message to the service account and it will be synchronized here',
      'zh-TW': '綁定後，給服務號傳送任意訊息，即可同步到這裡',
    },
    tip1: {
      zh: '扫码绑定 kovra 微信服务号',
      en: 'Scan code to bind kovra WeChat service account',
      'zh-TW': '掃碼綁定 kovra 微信服務號',
    },
    tip2: {
      zh: '给服务号发送任意信息',
      en: 'Send any information to the service account',
      'zh-TW': '給服務號傳送任意訊息',
    },
    tip3: {
      zh: '在这里查看所有微信输入',
      en: 'View all WeChat inputs here',
      'zh-TW': '在這裡查看所有微信輸入',
    },
  },
})
