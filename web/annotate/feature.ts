import { noteDraftChange } from '@web/content/text/memoDrafts'
import { isLocalSlug, type MemoRecord } from '@web/data'
import type { KoEditorProps } from '@web/editor'
import { useSnackbar } from '@web/kit'
import { eventBus, eventTracker } from '@web/services'
import { defineFeature, type DraftKind } from '@web/shell/features'
import { translate } from '@web/shell/i18n'
import { openSheet } from '@web/shell/sheets'
import { draftPlaces, onDraftChange } from '@web/store'

declare module '@web/shell/sheets/sheetTypes' {
  interface Sheets {
    /** Writes a new memo that quotes this one; with `edit`, goes on with that edit of it. */
    annotate: { memo: MemoRecord; edit?: KoEditorProps; source?: string; zIndex?: number }
  }
}

const memoDraft: DraftKind = {
  warning: 'components.logout.tips.draft',
  resume: async (key) => (await import('./resumeMemoDraft')).resumeMemoDraft(key),
}

/** The editor is loaded for it only where something was left unfinished. */
async function keepDraftsOfDeleted() {
  const isLeft = ['draft:edit:', 'draft:annotate:'].some((start) => draftPlaces(start).length > 0)
  if (isLeft) await (await import('@web/editor')).keepDraftsOfDeleted()
}

export default defineFeature({
  drafts: {
    'draft:new': memoDraft,
    'draft:edit:': memoDraft,
    'draft:annotate:': memoDraft,
    'tray_draft:': memoDraft,
  },
  start() {
    // What is begun or ended, in any window, shows on the cards of this one.
    onDraftChange(noteDraftChange)
    for (const news of ['text-left', 'memo-list-updated', 'sync-finish', 'sync-app-finish'] as const)
      eventBus.on(news, () => void keepDraftsOfDeleted())
  },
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
