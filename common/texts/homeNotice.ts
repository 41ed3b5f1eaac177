import { defineTexts } from './define'

export default defineTexts('web_app', {
  homeNotice: {
    link_miniprogram_unsupported: {
      zh: '这个链接要在手机上的微信里打开',
      en: 'Open this link in WeChat on your phone',
      'zh-TW': '這個連結要在手機上的微信裡開啟',
    },
  },
})
