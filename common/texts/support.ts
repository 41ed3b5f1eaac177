/*
 * Words the sending of feedback and its attachments, the state of a reply that was not sent, and
 * announcements. The failure texts make promises that the sending code has to keep: after a failed
 * send the text and attachments are still there, and a failed upload is tried again on sending. An
 * interrupted upload is different, because the user is asked to choose the file again.
 */
import { defineTexts } from './define'

/**
 * In leftOut and missing the English string holds two forms, the singular before the bar and the
 * plural after it, while Chinese needs one. For missing, a count of 1 belongs to "1 more
 * character" and a count of 3 to "3 more characters". The singular writes its number out, so count
 * appears in the plural alone. The placeholders name and number have to stay in all three
 * languages.
 */
export default defineTexts('support', {
  failed: {
    zh: '操作失败，请稍后重试',
    en: 'That did not work. Please try again later.',
    'zh-TW': '操作失敗，請稍後重試',
  },
  sendFailed: {
    zh: '发送失败，文字和附件都还在，请稍后重试',
    en: 'Sending failed. Your text and attachments are still here: please try again.',
    'zh-TW': '傳送失敗，文字和附件都還在，請稍後重試',
  },
  uploadFailed: {
    zh: '上传失败，发送时会再试一次',
    en: 'The upload failed. It is tried again when you send.',
    'zh-TW': '上傳失敗，傳送時會再試一次',
  },
  previewFailed: { zh: '无法读取这份日志', en: 'This log could not be read.', 'zh-TW': '無法讀取這份日誌' },
  uploadInterrupted: {
    zh: '上传中断了，请重新选择这个文件',
    en: 'The upload was interrupted. Please choose this file again.',
    'zh-TW': '上傳中斷了，請重新選擇這個檔案',
  },
  unsentReply: { zh: '未发送的回复', en: 'Reply that was not sent', 'zh-TW': '未傳送的回覆' },
  leftOut: {
    zh: '已发送，但有 {count} 个附件没能上传',
    en: 'Sent, but one attachment could not be uploaded | Sent, but {count} attachments could not be uploaded',
    'zh-TW': '已傳送，但有 {count} 個附件沒能上傳',
  },
  missing: {
    zh: '还需要输入 {count} 个字',
    en: '1 more character | {count} more characters',
    'zh-TW': '還需要輸入 {count} 個字',
  },
  remove: { zh: '移除 {name}', en: 'Remove {name}', 'zh-TW': '移除 {name}' },
  picture: { zh: '图片 {number}', en: 'Picture {number}', 'zh-TW': '圖片 {number}' },
  announcement: { zh: '公告', en: 'Announcement', 'zh-TW': '公告' },
  markRead: { zh: '标为已读', en: 'Mark as read', 'zh-TW': '標為已讀' },
})
