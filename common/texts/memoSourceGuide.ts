/*
 * Explains the marks that show how a memo came in, by pasting, through the API or through the MCP
 * service, and tells the reader where to turn them off.
 */
import { defineTexts } from './define'

/**
 * path is meant for the {path} slot in tip, giving "You can turn this off in Settings - General -
 * Show memo source at any time." The slot falls mid-sentence, with spaces around it in English and
 * none in Chinese. path repeats the names of settings, so it must change when they do.
 */
export default defineTexts('memoSourceGuide', {
  title: { zh: '笔记来源', en: 'Where memos come from', 'zh-TW': '筆記來源' },
  paste: {
    zh: '通过剪贴板粘贴输入的内容',
    en: 'Pasted from the clipboard',
    'zh-TW': '透過剪貼簿貼上輸入的內容',
  },
  api: {
    zh: '通过 API 接口自动写入的内容',
    en: 'Written automatically through the API',
    'zh-TW': '透過 API 介面自動寫入的內容',
  },
  ai: {
    zh: '通过 MCP 服务写入的内容',
    en: 'Written through the MCP service',
    'zh-TW': '透過 MCP 服務寫入的內容',
  },
  tip: {
    zh: '可随时前往{path}中手动关闭',
    en: 'You can turn this off in {path} at any time.',
    'zh-TW': '可隨時前往{path}中手動關閉',
  },
  path: {
    zh: '设置 - 通用 - 显示笔记来源',
    en: 'Settings - General - Show memo source',
    'zh-TW': '設定 - 一般 - 顯示筆記來源',
  },
  done: { zh: '我知道了', en: 'Got it', 'zh-TW': '我知道了' },
})
