/*
 * Carries the daily review from the offer on the home page, through paging between memos, to the
 * closing summary, along with its settings. Other texts explain why there is nothing to show: too
 * few memos, rules that match none, memos written only today, or a failed load. The group
 * useSuggestion speaks to users who have too few records so far, and "next" asks about changes
 * that were not saved. Its "cancel" therefore means "don't save", unlike the plain "cancel" of the
 * section.
 */
import { defineTexts } from './define'

/**
 * fillText chooses the form by the value named "count" alone. review_finish_caption shows {days},
 * so its caller must pass the days as count too: with days and count both 1 it reads "from 1 day
 * ago", with days 1 alone it falls to the second form, "from 1 days ago". review_finish_headline
 * and home_offer show {count} itself and need nothing more. tips4 expects {memoCount}; under
 * another name the placeholder would stay visible. The keys daily_review_settings and
 * daily_review_setting differ by one letter and agree in Chinese, but not in English.
 */
export default defineTexts('notify', {
  daily_review: { zh: '每日回顾', en: 'Daily Review', 'zh-TW': '每日回顧' },
  daily_review_settings: { zh: '设置', en: 'Set up', 'zh-TW': '設定' },
  daily_review_setting: { zh: '设置', en: 'Setting', 'zh-TW': '設定' },
  previous: { zh: '上一条', en: 'Previous', 'zh-TW': '上一則' },
  following: { zh: '下一条', en: 'Next', 'zh-TW': '下一則' },
  review_finish_headline: {
    zh: '又遇见了 {count} 个过去的瞬间',
    en: 'You revisited {count} past moment | You revisited {count} past moments',
    'zh-TW': '又遇見了 {count} 個過去的瞬間',
  },
  review_finish_caption: {
    zh: '最远的那一刻，来自 {days} 天前',
    en: 'The oldest one was from {days} day ago | The oldest one was from {days} days ago',
    'zh-TW': '最遠的那一刻，來自 {days} 天前',
  },
  review_again: { zh: '再看一次', en: 'Review again', 'zh-TW': '再看一次' },
  setting_review_rule: { zh: '修改回顾范围', en: 'Set Review rules', 'zh-TW': '修改回顧範圍' },
  no_enough_memo: {
    zh: '暂时没有可回顾的内容',
    en: 'Not enough memos to review',
    'zh-TW': '暫時沒有可回顧的內容',
  },
  the_review_rules: {
    zh: '请重新调整回顾规则',
    en: 'Please adjust the review rules',
    'zh-TW': '請重新調整回顧規則',
  },
  from_tomorrow: {
    zh: '今天写的笔记，从明天起进入回顾',
    en: 'Memos written today join the review from tomorrow',
    'zh-TW': '今天寫的筆記，從明天起進入回顧',
  },
  load_failed: {
    zh: '暂时无法获取今日回顾',
    en: "Today's review could not be loaded",
    'zh-TW': '暫時無法取得今日回顧',
  },
  useSuggestion: {
    tips1: {
      zh: '让过往的记录，重新焕发价值',
      en: 'Discover new values from old MEMOs',
      'zh-TW': '讓過往的記錄，重新煥發價值',
    },
    tips2: {
      zh: '手机/平板/电脑全平台同步・桌面小组件随时回顾・提醒推送培养回顾习惯',
      en: 'Sync all platforms. Review via widgets. Build habits via notifications.',
      'zh-TW': '手機/平板/電腦全平台同步・桌面小工具隨時回顧・提醒推送培養回顧習慣',
    },
    tips3: { zh: '距离开启每日回顾', en: 'Distance starts daily review', 'zh-TW': '距離開啟每日回顧' },
    tips4: {
      zh: '还需 {memoCount} 条记录',
      en: '{memoCount} more records needed',
      'zh-TW': '還需 {memoCount} 則記錄',
    },
    action: {
      zh: '知道了，但我想提前开启',
      en: 'Got it, but I want to turn it on in advance',
      'zh-TW': '知道了，但我想提前開啟',
    },
  },
  memos_day: { zh: '条/天', en: 'MEMOs / day', 'zh-TW': '則/天' },
  no_remind: { zh: '不提醒', en: 'Do not remind', 'zh-TW': '不提醒' },
  syncing: { zh: '同步中', en: 'Syncing', 'zh-TW': '同步中' },
  review_end_tips: {
    zh: '棒！今日回顾已看完',
    en: "Today's review has been read.",
    'zh-TW': '棒！今日回顧已看完',
  },
  review_will_start: { zh: '期待明天再相遇', en: 'See you tomorrow.', 'zh-TW': '期待明天再相遇' },
  next: {
    alert: {
      zh: '是否保存已修改的内容',
      en: 'Whether to save the modified content',
      'zh-TW': '是否儲存已修改的內容',
    },
    confirm: { zh: '保存', en: 'Save', 'zh-TW': '儲存' },
    cancel: { zh: '不保存', en: 'Not Save', 'zh-TW': '不儲存' },
  },
  date_tip: {
    zh: '今日回顾已推送，往期链接失效',
    en: "Today's review has been pushed, but the previous links are invalid.",
    'zh-TW': '今日回顧已推送，往期連結失效',
  },
  daily_review_widget: {
    zh: '手机 App、小组件回顾',
    en: 'Daily Review in kovra app and widget',
    'zh-TW': '手機 App、小工具回顧',
  },
  feedTip: {
    zh: '如何更好地回顾，让过往记录发挥更大价值？',
    en: 'How to look back better and make past records more valuable?',
    'zh-TW': '如何更好地回顧，讓過往記錄發揮更大價值？',
  },
  daily_review_max_num: {
    zh: '每日最多 24 条回顾，',
    en: 'Max. 24 MEMOs per day',
    'zh-TW': '每日最多 24 則回顧，',
  },
  see_tutorial: { zh: '点此查看使用教程', en: 'See tutorial', 'zh-TW': '點此查看使用教學' },
  daily_notice: { zh: '每日更新提醒', en: 'Daily Update Reminder', 'zh-TW': '每日更新提醒' },
  review_home: { zh: '首页提醒', en: 'Home Reminder', 'zh-TW': '首頁提醒' },
  review_home_desc: {
    zh: '通过首页弹窗直接开始每日回顾',
    en: 'Start the daily review directly from the pop-up window on the homepage',
    'zh-TW': '透過首頁彈窗直接開始每日回顧',
  },
  home_offer: {
    zh: '今天有 {count} 条笔记等你重逢',
    en: '{count} memo is waiting for today’s review | {count} memos are waiting for today’s review',
    'zh-TW': '今天有 {count} 則筆記等你重逢',
  },
  home_offer_start: { zh: '开始回顾', en: 'Start', 'zh-TW': '開始回顧' },
  review_home_on: { zh: '开启', en: 'On', 'zh-TW': '開啟' },
  review_home_off: { zh: '关闭', en: 'Off', 'zh-TW': '關閉' },
  confirm: { zh: '确定', en: 'Confirm', 'zh-TW': '確定' },
  cancel: { zh: '取消', en: 'Cancel', 'zh-TW': '取消' },
  select_tag: { zh: '请先选择标签', en: 'Please select a tag first', 'zh-TW': '請先選擇標籤' },
  save_success: { zh: '保存成功', en: 'Saved successfully', 'zh-TW': '儲存成功' },
})
