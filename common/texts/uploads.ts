import { defineTexts } from './define'

/** Why a file was not uploaded. */
export default defineTexts('uploads', {
  no_connection: {
    zh: '没有连接，文件还没有上传',
    en: 'There is no connection, so the file is not uploaded yet',
    'zh-TW': '沒有連線，檔案還沒有上傳',
  },
  store_full: {
    zh: '云端空间已满，无法上传「{name}」',
    en: 'There is no room left online for “{name}”',
    'zh-TW': '雲端空間已滿，無法上傳「{name}」',
  },
  too_large: {
    zh: '「{name}」太大，无法上传',
    en: '“{name}” is too large to upload',
    'zh-TW': '「{name}」太大，無法上傳',
  },
  not_allowed: {
    zh: '上传「{name}」的许可已失效，请重试',
    en: 'The permission to upload “{name}” has expired. Please try again',
    'zh-TW': '上傳「{name}」的許可已失效，請重試',
  },
  unknown_type: {
    zh: '无法识别「{name}」的文件类型',
    en: 'The type of “{name}” is not known',
    'zh-TW': '無法識別「{name}」的檔案類型',
  },
  refused: {
    zh: '「{name}」未能上传（{status}）',
    en: '“{name}” could not be uploaded ({status})',
    'zh-TW': '「{name}」未能上傳（{status}）',
  },
})
