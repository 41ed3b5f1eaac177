/*
 * Gathers general button and status words that are tied to no feature.
 */
import { defineTexts } from './define'

/**
 * Each key is a text itself, as in t('common.save'), so no other section file can nest keys
 * beneath it.
 */
export default defineTexts('common', {
  tip: { zh: '提示', en: 'Notice', 'zh-TW': '提示' },
  confirm: { zh: '确定', en: 'OK', 'zh-TW': '確定' },
  cancel: { zh: '取消', en: 'Cancel', 'zh-TW': '取消' },
  close: { zh: '关闭', en: 'Close', 'zh-TW': '關閉' },
  back: { zh: '返回', en: 'Back', 'zh-TW': '返回' },
  save: { zh: '保存', en: 'Save', 'zh-TW': '儲存' },
  delete: { zh: '删除', en: 'Delete', 'zh-TW': '刪除' },
  retry: { zh: '重试', en: 'Try again', 'zh-TW': '重試' },
  loadFailed: { zh: '加载失败', en: 'This could not be loaded', 'zh-TW': '載入失敗' },
  loading: { zh: '加载中', en: 'Loading', 'zh-TW': '載入中' },
})
