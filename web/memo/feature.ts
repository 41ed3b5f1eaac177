/*
 * Registers the guide sheet and an overlay for the home page, each loaded by a dynamic import.
 */
import { defineFeature } from '@web/shell/features'

declare module '@web/shell/sheets/sheetTypes' {
  interface Sheets {
    memo_source_guide: object
  }
}

export default defineFeature({
  sheets: { memo_source_guide: { load: () => import('./source/MemoSourceGuideSheet.vue') } },
  places: { 'home.overlay': { load: () => import('./whileMemosShow') } },
})
