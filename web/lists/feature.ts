import { defineFeature } from '@web/shell/features'

declare module '@web/shell/sheets/sheetTypes' {
  interface Sheets {
    /** It opens at the memo with this slug. */
    pinned_memos: { slug?: string }
  }
}

export default defineFeature({
  sheets: { pinned_memos: { load: () => import('./pinned/FoldMemoList.vue') } },
  mainViews: {
    memos: () => import('./home/MemoList.vue'),
    recycle: () => import('./recycle/Recycle.vue'),
  },
})
