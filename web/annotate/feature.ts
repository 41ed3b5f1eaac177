import { isLocalSlug, type MemoRecord } from '@web/data'
import { useSnackbar } from '@web/kit'
import { eventTracker } from '@web/services'
import { defineFeature } from '@web/shell/features'
import { translate } from '@web/shell/i18n'
import { openSheet } from '@web/shell/sheets'

declare module '@web/shell/sheets/sheetTypes' {
  interface Sheets {
    /** Writes a new memo that quotes this one; with `isEdit`, edits this one. */
    annotate: { memo: MemoRecord; isEdit?: boolean; source?: string; zIndex?: number }
  }
}

declare module '@web/services/eventBus' {
  interface BusEvents {
    /** The annotate sheet closes, with the memo that it stored, if any. */
    'annotate-memo-updated': MemoRecord | void
  }
}

export default defineFeature({
  sheets: { annotate: { load: () => import('./AnnotateSheet.vue'), staysOpen: true } },
  menuEntries: {
    memo: [
      {
        text: 'components.Memo.add_linked_memo',
        icon: 'annotate',
        order: 170,
        run(memo) {
          eventTracker.track('memo_comment')
          // A link to it would lead nowhere once the service has given it its slug.
          if (isLocalSlug(memo.slug))
            useSnackbar().error(translate('components.Memo.messages.offline_memo_reject'))
          else openSheet('annotate', { memo })
        },
      },
    ],
  },
})
