import { defineFeature } from '@web/shell/features'

export default defineFeature({
  mainViews: {
    memos: () => import('./home/MemoList.vue'),
    recycle: () => import('./recycle/Recycle.vue'),
  },
})
