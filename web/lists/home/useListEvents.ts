/** Keeps a memo list current while memos are written, changed and deleted anywhere in the client. */
import { onScopeDispose } from 'vue'
import { DBUtil, type MemoRecord } from '@web/data'
import { debounce, eventBus, throttle, useBusEvents, useListener } from '@web/services'
import { useRootStore } from '@web/store'

/** Changes come in bursts. */
const RELOAD_DELAY_MS = 400
const RELOAD_AFTER_SYNC_MS = 100
/** Who comes back to the window after this long sees what other devices wrote meanwhile. */
const LONG_AWAY_MS = 10 * 60_000
const VERY_LONG_AWAY_MS = 60 * 60_000

interface ListOfMemos {
  /** Reads the list anew where it stands. */
  reload(): void
  /** Shows it from its top. */
  begin(): void
  /** What it asks for is about to be called by another name. */
  rename?(): void
  add(memo: MemoRecord): void
  change(memo: MemoRecord): void
  remove(memo: MemoRecord): void
  focusEditor?(): void
}

export function useListEvents(list: ListOfMemos) {
  const reloadSoon = throttle(list.reload, RELOAD_DELAY_MS)
  const reloadAfterSync = debounce(list.reload, RELOAD_AFTER_SYNC_MS)

  useBusEvents({
    newMemoCreated(memo) {
      list.add(memo)
      eventBus.emit('heatgrid:pulse-today')
    },
    'memo-updated': (memo) => (memo.deleted_at_long ? list.remove(memo) : list.change(memo)),
    'memo-deleted': list.remove,
    'memo-filter-chosen': list.begin,
    'memo-filter-renamed': () => list.rename?.(),
    'memo-list-updated': reloadSoon,
    'load-memos': reloadSoon,
    'sync-finish': reloadAfterSync,
    editFocus: () => list.focusEditor?.(),
  })

  let hiddenSince = 0
  function watchPageVisibility() {
    if (document.hidden) {
      hiddenSince = Date.now()
      return
    }
    const away = hiddenSince ? Date.now() - hiddenSince : 0
    hiddenSince = 0
    if (away < LONG_AWAY_MS) return
    list.reload()
    DBUtil.sync()
    if (away >= VERY_LONG_AWAY_MS) void useRootStore().loadNotifications()
  }
  useListener(document, 'visibilitychange', watchPageVisibility)

  onScopeDispose(() => {
    for (const delayed of [reloadSoon, reloadAfterSync]) delayed.cancel()
  })
}
