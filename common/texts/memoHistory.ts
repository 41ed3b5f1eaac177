/*
 * Supplies the wording for a memo's earlier versions: the entry that opens them, the list with its
 * times and kinds of change, and the messages around restoring one. The texts join the shared
 * 'components' name under two keys, Memo.history for the single entry label and history for
 * everything else. Several messages mark degrees of restoring: text only, not at all, attachments
 * gone, or an attempt that failed.
 */
import { defineTexts } from './define'

/**
 * The English length holds two forms parted by a bar, singular first: 1 gives "1 character" and 5
 * gives "5 characters"; Chinese needs one form. Times come in three steps: today, yesterday, then
 * daysAgo, whose English is plural only and so suits 2 days and more, as in "3 days ago 14:05". In
 * both Chinese versions tip.text ends in a comma because tip.link completes the sentence, so the
 * link has to follow it directly. The 30 days are stated in words only and must agree with how
 * long versions are really kept.
 */
export default defineTexts('components', {
  Memo: { history: { zh: '历史版本', en: 'History', 'zh-TW': '歷史版本' } },
  history: {
    title: { zh: '历史版本', en: 'History', 'zh-TW': '歷史版本' },
    tip: {
      text: {
        zh: '系统会自动保存 30 天内编辑过的历史版本，',
        en: 'The system will automatically save historical versions edited within 30 days.',
        'zh-TW': '系統會自動儲存 30 天內編輯過的歷史版本，',
      },
      link: { zh: '了解详情', en: 'Learn more', 'zh-TW': '瞭解詳情' },
    },
    empty: { zh: '暂无历史版本', en: 'No historical version yet', 'zh-TW': '暫無歷史版本' },
    recovery: { zh: '恢复', en: 'Recover', 'zh-TW': '恢復' },
    recoveryTip: { zh: '恢复到此版本？', en: 'Revert to this version?', 'zh-TW': '恢復到此版本？' },
    cancel: { zh: '取消', en: 'Cancel', 'zh-TW': '取消' },
    changeContent: { zh: '正文变化', en: 'Content changed', 'zh-TW': '正文變化' },
    changeFiles: { zh: '附件变化', en: 'Attachments changed', 'zh-TW': '附件變化' },
    changeAll: { zh: '全部变化', en: 'Content and attachments changed', 'zh-TW': '全部變化' },
    localDraft: { zh: '本地草稿', en: 'Local draft', 'zh-TW': '本機草稿' },
    textOnlyRestoreTip: {
      zh: '该旧版本只能恢复正文，当前附件会保留',
      en: 'This older version can only restore text. Current attachments will be kept.',
      'zh-TW': '該舊版本只能恢復正文，目前附件會保留',
    },
    restoreDisabled: {
      zh: '该历史版本暂不可恢复',
      en: 'This version cannot be restored',
      'zh-TW': '該歷史版本暫不可恢復',
    },
    filesUnavailable: {
      zh: '历史版本中的附件已不可用',
      en: 'Attachments in this version are no longer available',
      'zh-TW': '歷史版本中的附件已無法使用',
    },
    restoreFailed: {
      zh: '恢复未完成，请稍后重试',
      en: 'Could not restore this version. Please try again.',
      'zh-TW': '恢復未完成，請稍後重試',
    },
    onlyLocal: {
      zh: '暂时只能显示本机保存的版本',
      en: 'For now, only what this device has saved can be shown.',
      'zh-TW': '暫時只能顯示本機儲存的版本',
    },
    back: { zh: '返回历史版本列表', en: 'Back to the list of versions', 'zh-TW': '返回歷史版本列表' },
    length: { zh: '{count} 字', en: '{count} character | {count} characters', 'zh-TW': '{count} 字' },
    today: { zh: '今日 {time}', en: 'Today {time}', 'zh-TW': '今日 {time}' },
    yesterday: { zh: '昨日 {time}', en: 'Yesterday {time}', 'zh-TW': '昨日 {time}' },
    daysAgo: { zh: '{days} 天前 {time}', en: '{days} days ago {time}', 'zh-TW': '{days} 天前 {time}' },
  },
})
