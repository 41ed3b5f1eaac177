/*
 * Accompanies an export from the question about its scope, through preparing, exporting, packing
 * and saving, to its result. An interrupted export can be continued, and a second one is turned
 * away while the first runs. The group "incomplete" is for exports that did yield something but
 * lack attachments or memos, while "failed", "diskFull" and "writeRefused" report what was not
 * exported.
 */
import { defineTexts } from './define'

/**
 * The percent sign belongs to the text, so {progress} takes a bare number: 40 gives "Packing
 * (40%)". Several English texts spell out the 1 in their first form, so diskFull with a count of 1
 * reads "1 memo was not exported." and with 5 "5 memos were not exported."; without a count the
 * second form appears with {count} unfilled. The top-level diskFull counts memos, whereas
 * incomplete.diskFull takes no value. The "confirm" group has a button of the same name, read as
 * t('export.confirm.confirm').
 */
export default defineTexts('export', {
  confirm: {
    title: {
      zh: '仅导出当前搜索结果中的笔记，确定导出吗？',
      en: 'Only export MEMOs in the current search results. Are you sure to export?',
      'zh-TW': '僅導出當前搜索結果中的筆記，確定導出嗎？',
    },
    tip: { zh: '提示', en: 'Tip', 'zh-TW': '提示' },
    confirm: { zh: '确定', en: 'Confirm', 'zh-TW': '確定' },
    cancel: { zh: '取消', en: 'Cancel', 'zh-TW': '取消' },
  },
  error: {
    zh: '导出的内容过大，网页版无法完成。请缩小范围，或使用桌面客户端导出',
    en: 'The export is too large for the web. Narrow the scope or use the desktop app to export',
    'zh-TW': '導出的內容過大，網頁版無法完成。請縮小範圍，或使用桌面用戶端導出',
  },
  preparing_step_1: { zh: '正在准备导出…', en: 'Preparing for export...', 'zh-TW': '正在準備導出…' },
  export_tip: { zh: '正在导出({progress}%)', en: 'Exporting({progress}%)', 'zh-TW': '正在導出({progress}%)' },
  packing: { zh: '正在打包({progress}%)', en: 'Packing ({progress}%)', 'zh-TW': '正在打包({progress}%)' },
  saving: { zh: '正在保存({progress}%)', en: 'Saving ({progress}%)', 'zh-TW': '正在儲存({progress}%)' },
  export_tip_cancel: { zh: '取消', en: 'Cancel', 'zh-TW': '取消' },
  export_tip_success: {
    zh: '数据导出成功({progress}%)',
    en: 'Data export successful ({progress}%)',
    'zh-TW': '資料導出成功({progress}%)',
  },
  export_tip_continue: {
    zh: '笔记导出已中断({progress}%)',
    en: 'Memo export interrupted ({progress}%)',
    'zh-TW': '筆記導出已中斷({progress}%)',
  },
  export_tip_continue_btn: { zh: '继续导出', en: 'Continue to export', 'zh-TW': '繼續導出' },
  failed: { zh: '导出失败，请重试', en: 'Export failed, please try again', 'zh-TW': '導出失敗，請重試' },
  no_memos: { zh: '没有可导出的笔记', en: 'No memos to export', 'zh-TW': '沒有可導出的筆記' },
  busy: {
    zh: '已有导出正在进行，请等待它结束',
    en: 'Another export is running. Please wait for it to end.',
    'zh-TW': '已有導出正在進行，請等待它結束',
  },
  printHint: {
    zh: '请在打印对话框中选择「另存为 PDF」',
    en: 'Choose "Save as PDF" in the print dialog',
    'zh-TW': '請在列印對話框中選擇「另存為 PDF」',
  },
  diskFull: {
    zh: '磁盘空间不足，{count} 条笔记未能导出。',
    en: 'The disk is full: 1 memo was not exported. | The disk is full: {count} memos were not exported.',
    'zh-TW': '磁碟空間不足，{count} 條筆記未能導出。',
  },
  writeRefused: {
    zh: '无法写入所选位置，{count} 条笔记未能导出。',
    en: "The chosen place can't be written to: 1 memo was not exported. | The chosen place can't be written to: {count} memos were not exported.",
    'zh-TW': '無法寫入所選位置，{count} 條筆記未能導出。',
  },
  incomplete: {
    diskFull: { zh: '磁盘空间不足。', en: 'The disk is full.', 'zh-TW': '磁碟空間不足。' },
    files: {
      zh: '导出不完整：{count} 个附件未能下载或保存。再次导出时只会补上缺少的附件。',
      en: 'The export is incomplete: 1 attachment could not be downloaded or saved. The next run fetches only that one. | The export is incomplete: {count} attachments could not be downloaded or saved. The next run fetches only those.',
      'zh-TW': '導出不完整：{count} 個附件未能下載或儲存。再次導出時只會補上缺少的附件。',
    },
    firstSync: {
      zh: '首次同步尚未完成，只导出了本机已有的 {count} 条笔记。',
      en: 'The first sync has not finished: only the 1 memo on this device was exported. | The first sync has not finished: only the {count} memos on this device were exported.',
      'zh-TW': '首次同步尚未完成，只導出了本機已有的 {count} 條筆記。',
    },
  },
})
