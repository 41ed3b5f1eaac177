/*
 * Holds the header's wording for pinning the window, the help menu and the version line, along
 * with the help pages' paths, which vary by language just as the labels do.
 */
import { defineTexts } from './define'

/**
 * Each href is a path without a host. English paths start with /en/, while both Chinese variants
 * share the unprefixed one: question gives /en/faq/ or /faq/. Entries without an href carry only a
 * label.
 */
export default defineTexts('appHeader', {
  pin: { zh: '窗口置顶', en: 'Keep on top', 'zh-TW': '視窗置頂' },
  unpin: { zh: '取消置顶', en: 'No longer keep on top', 'zh-TW': '取消置頂' },
  more: {
    label: { zh: '更多', en: 'More', 'zh-TW': '更多' },
    title: {
      text: { zh: '帮助中心', en: 'Help Center', 'zh-TW': '說明中心' },
      href: { zh: '/', en: '/en/', 'zh-TW': '/' },
    },
    desc: {
      zh: '了解 kovra 的用法和技巧',
      en: 'How kovra works, with tips',
      'zh-TW': '了解 kovra 的用法和技巧',
    },
    box: {
      question: {
        text: { zh: '常见问题', en: 'Common questions', 'zh-TW': '常見問題' },
        href: { zh: '/faq/', en: '/en/faq/', 'zh-TW': '/faq/' },
      },
      download: { zh: '下载手机 App', en: 'Get the phone app', 'zh-TW': '下載手機 App' },
      dynamic: {
        text: { zh: '更新日志', en: "What's new", 'zh-TW': '更新日誌' },
        href: { zh: '/changelog/', en: '/en/changelog/', 'zh-TW': '/changelog/' },
      },
      online: { text: { zh: '反馈问题', en: 'Send feedback', 'zh-TW': '回報問題' } },
      short: { text: { zh: '快捷键', en: 'Shortcuts', 'zh-TW': '快速鍵' } },
    },
  },
  version: { zh: '当前版本 {version}', en: 'Version {version}', 'zh-TW': '目前版本 {version}' },
})
