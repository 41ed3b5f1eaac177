/*
 * Supplies short general-purpose words for copying, notices, confirmations, input prompts, waiting
 * and full screen, registered under 'kit'.
 */
import { defineTexts } from './define'

/**
 * The list is flat and no text has a slot in braces, so each can be shown as it stands. Three
 * entries about typing are close but differ: input names the action, inputTitle asks for it, and
 * inputPlaceholder is the hint for an empty field. Reword one without assuming the others follow.
 */
export default defineTexts('kit', {
  copied: { zh: '已复制', en: 'Copied', 'zh-TW': '已複製' },
  copyFailed: { zh: '复制失败', en: 'Could not copy', 'zh-TW': '複製失敗' },
  notice: { zh: '提示', en: 'Notice', 'zh-TW': '提示' },
  question: { zh: '确认', en: 'Please confirm', 'zh-TW': '確認' },
  input: { zh: '输入', en: 'Enter text', 'zh-TW': '輸入' },
  success: { zh: '成功', en: 'Done', 'zh-TW': '成功' },
  error: { zh: '错误', en: 'Error', 'zh-TW': '錯誤' },
  warning: { zh: '警告', en: 'Warning', 'zh-TW': '警告' },
  info: { zh: '信息', en: 'Information', 'zh-TW': '資訊' },
  inputTitle: { zh: '请输入', en: 'Please enter', 'zh-TW': '請輸入' },
  pleaseWait: { zh: '请稍候...', en: 'Please wait…', 'zh-TW': '請稍候…' },
  anotherSelection: { zh: '换一批', en: 'Another selection', 'zh-TW': '換一批' },
  fullScreen: { zh: '全屏', en: 'Full screen', 'zh-TW': '全螢幕' },
  leaveFullScreen: { zh: '退出全屏', en: 'Leave full screen', 'zh-TW': '退出全螢幕' },
  notSet: { zh: '未设置', en: 'Not set', 'zh-TW': '未設定' },
  inputPlaceholder: { zh: '请输入内容', en: 'Type here', 'zh-TW': '請輸入內容' },
})
