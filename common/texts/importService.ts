/*
 * Supplies the import service's replies for a missing CSV upload and an unknown task.
 */
import { defineTexts } from './define'

export default defineTexts('importService', {
  noFile: { zh: '请上传 CSV 文件', en: 'Please upload a CSV file', 'zh-TW': '請上傳 CSV 文件' },
  noTask: { zh: '导入任务不存在', en: 'There is no such import task', 'zh-TW': '導入任務不存在' },
})
