/*
 * Registers one sheet and two places for tags, whose components are imported only once their
 * `load` is called.
 */
import { defineFeature } from '@web/shell/features'

declare module '@web/shell/sheets/sheetTypes' {
  interface Sheets {
    tag_sort: object
  }
}

export default defineFeature({
  sheets: { tag_sort: { load: () => import('./sort/TagSortSheet.vue') } },
  places: {
    'home.sidebar': { load: () => import('./sidebar/Sidebar.vue') },
    'home.overlay': { load: () => import('./editing/TagEditor.vue') },
  },
})
