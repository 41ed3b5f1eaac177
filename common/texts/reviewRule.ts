/*
 * Texts for the daily review: progress through the memos, their age in days, and the settings for
 * which memos to review, from what period and how many. A footer adds the WeChat reminder. Three
 * branches of 'components' are filled by one defineTexts call.
 */
import { defineTexts } from './define'

/**
 * The English daysAgo holds a singular and a plural form parted by ' | ', so 1 suits '1 day ago'
 * and 3 suits '3 days ago', while Chinese needs one form. The current day has its own text in
 * today. progress takes two numbers: 5 and 24 give '5/24 Memos'. The keys '1y' to '1m' are quoted
 * because they start with a digit. The limit of 24 is written into subtitle in all three
 * languages, so it must be edited there if the limit changes.
 */
export default defineTexts('components', {
  review: {
    progress: {
      zh: '{current}/{total} 条笔记',
      en: '{current}/{total} Memos',
      'zh-TW': '{current}/{total} 則筆記',
    },
  },
  Memo: {
    relativeTime: {
      today: { zh: '今天', en: 'Today', 'zh-TW': '今天' },
      daysAgo: { zh: '{n} 天前', en: '{n} day ago | {n} days ago', 'zh-TW': '{n} 天前' },
    },
  },
  sheetPages: {
    dailyReview: {
      rightButton: { zh: '设置', en: 'Settings', 'zh-TW': '設定' },
    },
    reviewSettings: {
      title: { zh: '每日回顾', en: 'Daily review', 'zh-TW': '每日回顧' },
      subtitle: { zh: '每日最多 24 条回顾', en: 'Up to 24 reviews per day', 'zh-TW': '每日最多 24 則回顧' },
      button: { zh: '使用教程', en: 'Usage tutorial', 'zh-TW': '使用教學' },
      range: {
        title: { zh: '回顾范围', en: 'Review scope', 'zh-TW': '回顧範圍' },
        filter: { zh: '回顾条件', en: 'Review conditions', 'zh-TW': '回顧條件' },
        all: { zh: '全部内容', en: 'All content', 'zh-TW': '全部內容' },
        tagged: { zh: '包含指定标签', en: 'Includes the specified tag', 'zh-TW': '包含指定標籤' },
        untagged: { zh: '排除指定标签', en: 'Exclude specified tags', 'zh-TW': '排除指定標籤' },
        noTag: { zh: '无标签', en: 'No tag', 'zh-TW': '無標籤' },
        timePeriod: { zh: '时间范围', en: 'Time range', 'zh-TW': '時間範圍' },
        time: {
          all: { zh: '全部时间', en: 'All time', 'zh-TW': '全部時間' },
          '1y': { zh: '1 年内', en: 'Within 1 year', 'zh-TW': '1 年內' },
          '6m': { zh: '6 个月内', en: 'Within 6 months', 'zh-TW': '6 個月內' },
          '3m': { zh: '3 个月内', en: 'Within 3 months', 'zh-TW': '3 個月內' },
          '1m': { zh: '1 个月内', en: 'Within 1 month', 'zh-TW': '1 個月內' },
        },
        limit: { zh: '回顾条数', en: 'Review number', 'zh-TW': '回顧則數' },
      },
      footer: {
        title: { zh: '每日更新', en: 'Daily updates', 'zh-TW': '每日更新' },
        weixinNotify: {
          title: { zh: '微信提醒', en: 'WeChat reminder', 'zh-TW': '微信提醒' },
          subtitle: {
            zh: '通过微信定时提醒每日回顾',
            en: 'Daily review via WeChat timely reminder',
            'zh-TW': '透過微信定時提醒每日回顧',
          },
          bindButton: { zh: '绑定微信', en: 'Bind WeChat', 'zh-TW': '綁定微信' },
        },
      },
    },
  },
})
