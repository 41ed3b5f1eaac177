/*
 * Joins sharing and export to the shell, and keeps the pages and sheets behind them out of the
 * first load by importing them on use. An export from a list's menu goes through `confirmExport`,
 * which asks the user and then emits 'memo-export' on the bus. The listener set in `start` takes
 * that request to `runExport`, so menu and export know each other only by the event. The import
 * from `requests` is of types alone and loads nothing.
 */
import type { MemoRecord } from '@web/data'
import { eventBus, eventTracker } from '@web/services'
import { defineFeature, type MenuCard } from '@web/shell/features'
import { closeSheet, openSheet } from '@web/shell/sheets'
import type { ExportFormat, MemoExportRequest } from './export/requests'

declare module '@web/shell/sheets/sheetTypes' {
  interface Sheets {
    /** A memo with up to three related ones. `hideSomeTag` leaves out those that share a tag with it. */
    share_related: { memo: MemoRecord; hideSomeTag?: boolean }
  }
}

const share = {
  text: 'components.Memo.grid.share',
  icon: 'share',
  order: 10,
  // `card` is there only for some callers. A share from the daily review closes that sheet before
  // the share sheet opens.
  run(memo: MemoRecord, card?: MenuCard) {
    eventTracker.track('memo_share')
    if (card?.isReview) closeSheet('daily_review')
    openSheet('memo_share', { memo, zIndex: 5100 })
  },
}

const exportEntry = { text: 'components.Querybar.export', icon: 'download', order: 10 }
const confirmExport = async (request: MemoExportRequest) =>
  (await import('./export/requests')).confirmExport(request)

/**
 * Gives back a listener for one format. An event without a request reaches `runExport` with null:
 * 'memo-export-pdf' becomes `{ format: 'pdf', request: null }`.
 */
const exportAs = (format: ExportFormat) => async (request: MemoExportRequest | void) =>
  (await import('./export/archive/runExport')).runExport({ format, request: request ?? null })

export default defineFeature({
  routes: [
    {
      path: '/labs/export',
      name: 'labs_export',
      component: () => import('./export/folder/LabsExportPage.vue'),
      meta: { requireAuth: true },
    },
  ],
  sheets: {
    memo_share: { load: () => import('./cards/MemoShareSheet.vue') },
    share_related: { load: () => import('./related/ShareZivo.vue') },
  },
  places: { 'home.overlay': { load: () => import('./export/archive/ExportTip.vue') } },
  settingsPanes: {
    data: {
      load: () => import('./export/ExportContent.vue'),
      order: 20,
      section: { name: 'export', text: 'components.sidebar.userMenu.exportMenu.option1' },
    },
  },
  menuEntries: {
    memo: [share],
    memoRecommended: [share],
    'memo-list': [{ ...exportEntry, run: ({ filter }) => confirmExport(filter) }],
    'search-results': [{ ...exportEntry, run: confirmExport }],
    'ai-search-results': [{ ...exportEntry, run: ({ slugs }) => confirmExport({ slugs }) }],
  },
  start() {
    eventBus.on('memo-export', exportAs('html'))
    eventBus.on('memo-export-full', exportAs('html'))
    for (const format of ['md', 'txt', 'pdf'] as const) eventBus.on(`memo-export-${format}`, exportAs(format))
  },
})
