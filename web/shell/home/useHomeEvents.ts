/*
 * Turns what views ask for on the event bus into the commands of the home page: a thread, a sheet,
 * or another list of memos. Besides the bus it follows the document's visibility, to refresh the
 * AI master when the page comes to the front.
 */
import type { MemoRecord } from '@web/data'
import { useBusEvents, useListener } from '@web/services'
import { useRootStore, useStatStore } from '@web/store'
import { refreshAiMasterOnForeground } from '../ai'
import { openSheet } from '../sheets'
import { applyFilters, openThread, showMemos } from './homeCommands'

declare module '@web/services/eventBus' {
  interface BusEvents {
    openShare: MemoRecord
  }
}

/** What views anywhere in the page ask of the home page. */
export function useHomeEvents(): void {
  const root = useRootStore()

  // A page that is just being hidden stops at the left side of `||`.
  const onVisibilityChange = () => document.hidden || refreshAiMasterOnForeground()
  useListener(document, 'visibilitychange', onVisibilityChange)

  useBusEvents({
    'open-memo': ({ memo_id }) => openThread(memo_id),
    openShare: (memo) => openSheet('memo_share', { memo }),
    'breadcrumb:tag-clicked': () => applyFilters(),

    tagClicked: (tag) => showMemos({ tag: tag ?? null }),

    /** A day narrows what was searched for, and the pinned tag. */
    'click-calendar'({ start_date, end_date }) {
      // The store takes the whole choice first, since `applyFilters` gets no arguments here.
      root.setStartDate(start_date)
      root.setEndDate(end_date)
      root.setSelectedSource(null)
      root.setSelectedTag(null)
      root.setType(null)
      applyFilters()
    },

    'update-user-memo-state': () => useStatStore().loadStat(),
  })
}
