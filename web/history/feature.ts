import type { MemoRecord } from '@web/data'
import { eventTracker } from '@web/services'
import { defineFeature } from '@web/shell/features'
import { openSheet } from '@web/shell/sheets'

declare module '@web/shell/sheets/sheetTypes' {
  interface Sheets {
    history: { memo: MemoRecord; zIndex?: number }
  }
}

export default defineFeature({
  sheets: { history: { load: () => import('./MemoHistorySheet.vue'), staysOpen: true } },
  menuEntries: {
    memoMore: [
      {
        text: 'components.Memo.history',
        icon: 'history',
        order: 10,
        run(memo) {
          eventTracker.track('memo_history')
          openSheet('history', { memo })
        },
      },
    ],
  },
})
