/*
 * Notification texts for an empty list and for two links that can't open here: one asks for a
 * retry, the other for WeChat on a phone.
 */
import { defineTexts } from './define'

export default defineTexts('web_app', {
  homeNotice: {
    message_noRes: { zh: '暂无消息通知', en: 'No news notification yet', 'zh-TW': '暫無消息通知' },
    link_cron_failed: {
      zh: '定时任务没能打开，请稍后重试',
      en: 'The scheduled task could not be opened. Please try again later.',
      'zh-TW': '定時任務沒能開啟，請稍後重試',
    },
    link_miniprogram_unsupported: {
      zh: '这个链接要在手机上的微信里打开',
      en: 'Open this link in WeChat on your phone',
      'zh-TW': '這個連結要在手機上的微信裡開啟',
    },
  },
})
