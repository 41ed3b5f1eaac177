/*
 * Covers the whole course of a feedback ticket, from the form with its type, description, files
 * and logs, through the notice after sending, to the list of tickets and the replies within one.
 * `sheetPages` holds the texts of the form and the ticket pages, while `sheet` holds the success
 * notice and the text for an empty list. Both branches use the keys `feedback` and `myFeedback`,
 * so the full path is needed to tell them apart.
 */
import { defineTexts } from './define'

/**
 * The minimum of 5 characters is written into the placeholder in each language, so a form that
 * enforces another limit needs all three changed. `uploadLog` promises that logs hold no memo
 * text, and whatever is attached has to keep to that. The success subtitle quotes "My feedback",
 * the same words as `rightButton` and `myFeedback.title`; rename them together, or users will look
 * for a label that isn't there.
 */
export default defineTexts('components', {
  sheetPages: {
    feedback: {
      title: { zh: '意见反馈', en: 'Feedback', 'zh-TW': '意見回饋' },
      rightButton: { zh: '我的反馈', en: 'My feedback', 'zh-TW': '我的回饋' },
      type: {
        title: { zh: '反馈类型', en: 'What is it about?', 'zh-TW': '回饋類型' },
        product: { zh: '产品建议', en: 'Suggestion', 'zh-TW': '產品建議' },
        bug: { zh: '故障', en: 'Bug', 'zh-TW': '故障' },
        account: { zh: '账号问题', en: 'Account', 'zh-TW': '帳號問題' },
        invoice: { zh: '发票', en: 'Invoice', 'zh-TW': '發票' },
        other: { zh: '其他', en: 'Other', 'zh-TW': '其他' },
      },
      content: {
        header: { zh: '问题描述', en: 'Description', 'zh-TW': '問題描述' },
        placeholder: {
          zh: '发生了什么，或者你希望怎样？至少 5 个字',
          en: 'What happened, or what would you like? At least 5 characters',
          'zh-TW': '發生了什麼，或者你希望怎樣？至少 5 個字',
        },
      },
      file: {
        header: { zh: '图片或视频', en: 'Images or videos', 'zh-TW': '圖片或影片' },
        upload: { zh: '上传', en: 'Upload', 'zh-TW': '上傳' },
        cancel: { zh: '取消', en: 'Cancel', 'zh-TW': '取消' },
        canceled: { zh: '已取消', en: 'Canceled', 'zh-TW': '已取消' },
      },
      uploadLog: {
        zh: '附上日志（不含笔记内容）',
        en: 'Attach logs (without memo text)',
        'zh-TW': '附上日誌（不含筆記內容）',
      },
      submit_default: { zh: '提交', en: 'Submit', 'zh-TW': '提交' },
      dragHint: { zh: '松开即可添加图片', en: 'Drop to add images', 'zh-TW': '放開即可加入圖片' },
      upgradeReminder: {
        zh: '已有新版本，这个问题可能已经修复，建议升级后再试',
        en: 'There is a newer version, which may have fixed this. Please update and try again.',
        'zh-TW': '已有新版本，這個問題可能已經修復，建議升級後再試',
      },
    },
    myFeedback: {
      title: { zh: '我的反馈', en: 'My feedback', 'zh-TW': '我的回饋' },
      detail: {
        title: { zh: '反馈详情', en: 'Ticket', 'zh-TW': '回饋詳情' },
        header: { zh: '问题解决了吗？', en: 'Is it solved?', 'zh-TW': '問題解決了嗎？' },
        replay: { zh: '回复', en: 'Reply', 'zh-TW': '回覆' },
        cancel: { zh: '取消', en: 'Cancel', 'zh-TW': '取消' },
        replyPlaceholder: { zh: '写下你的回复', en: 'Write your reply', 'zh-TW': '寫下你的回覆' },
        upload: { zh: '上传图片或视频', en: 'Upload images or videos', 'zh-TW': '上傳圖片或影片' },
        send: { zh: '发送', en: 'Send', 'zh-TW': '傳送' },
        approve: { zh: '标记为已解决', en: 'Mark as solved', 'zh-TW': '標記為已解決' },
        approved: { zh: '问题已解决', en: 'This is solved', 'zh-TW': '問題已解決' },
      },
    },
  },
  sheet: {
    feedback: {
      success: {
        title: { zh: '提交成功', en: 'Submitted', 'zh-TW': '提交成功' },
        subTitle: {
          zh: '感谢你的反馈，回复会显示在「我的反馈」里',
          en: 'Thank you. Replies show under “My feedback”.',
          'zh-TW': '感謝你的回饋，回覆會顯示在「我的回饋」裡',
        },
      },
    },
    myFeedback: {
      empty: {
        title: { zh: '还没有反馈', en: 'No feedback yet', 'zh-TW': '還沒有回饋' },
        subTitle: {
          zh: '你提交的反馈和收到的回复会显示在这里',
          en: 'What you send, and the replies to it, will show here.',
          'zh-TW': '你提交的回饋和收到的回覆會顯示在這裡',
        },
      },
    },
  },
})
