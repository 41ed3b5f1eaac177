/*
 * Two import choices: everything, or comments only. Here `sheetPages` is the section itself.
 */
import { defineTexts } from './define'

export default defineTexts('sheetPages', {
  import: {
    all_import: { zh: '全部导入', en: 'Import all', 'zh-TW': '全部導入' },
    only_import_highlights: { zh: '仅导入批注', en: 'Import comments only', 'zh-TW': '僅導入批註' },
  },
})
