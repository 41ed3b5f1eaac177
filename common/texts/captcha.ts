/*
 * Supplies the texts around an image captcha: the input, fetching another image, and an image that
 * fails to load.
 */
import { defineTexts } from './define'

/**
 * This "account" lies directly under "components", apart from sheetPages.account in devices.ts, so
 * the two do not merge.
 */
export default defineTexts('components', {
  account: {
    captcha: {
      placeholder: {
        zh: '请输入图形验证码',
        en: 'Please enter the graphic verification code',
        'zh-TW': '請輸入圖形驗證碼',
      },
      inlinePlaceholder: { zh: '验证码', en: 'Captcha', 'zh-TW': '驗證碼' },
      refreshAction: { zh: '换一张', en: 'Try another', 'zh-TW': '換一張' },
      tips: {
        zh: '看不清？点击图片刷新',
        en: "Can't see clearly? Click on the image to refresh",
        'zh-TW': '看不清？點擊圖片重新整理',
      },
      cancel: { zh: '取消', en: 'Cancel', 'zh-TW': '取消' },
      confirm: { zh: '确认', en: 'Confirm', 'zh-TW': '確認' },
      notLoaded: {
        zh: '验证码图片加载失败',
        en: 'The image could not be loaded',
        'zh-TW': '驗證碼圖片載入失敗',
      },
    },
  },
})
