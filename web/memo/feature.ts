import { defineFeature } from '@web/shell/features'

export default defineFeature({
  sheets: { memo_detail: { load: () => import('./detail/MemoDetailSheet.vue'), staysOpen: true } },
  places: { 'home.overlay': { load: () => import('./whileMemosShow') } },
})
