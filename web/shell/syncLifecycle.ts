/**
 * The syncing of the main window. It begins once per page, when the home page is first seen: a page that was
 * opened at a memo, a standalone page or a small window does not sync by itself.
 */
import type { Router } from 'vue-router'
import { watch } from 'vue'
import { isSecondaryWindowUrl, isStandaloneUrl } from '@common/pages/windowRoutes'
import { DBUtil } from '@web/data'
import { useSnackbar } from '@web/kit'
import { eventBus } from '@web/services'
import { useRootStore, useStatStore, useTagSortStore } from '@web/store'
import { translate } from './i18n'
import { everyMidnight } from './midnight'
import { whenIdle } from './whenIdle'

const FIRST_SYNC_WAIT_MS = 5000

/** What syncs may have changed outside the lists of memos. */
function reloadCounts(): void {
  const root = useRootStore()
  const loads = [
    useTagSortStore().getTagSortData(),
    root.loadTags(),
    root.loadPinnedTags(),
    useStatStore().loadStat(),
  ]
  for (const load of loads) load.catch((error: unknown) => console.error('loadAllTagsData failed', error))
}

function startSyncing(): void {
  const { show, hide } = useSnackbar()
  let firstLoadNotice: string | null = null

  eventBus.on('sync-start', () => {
    if (DBUtil.isInit && !firstLoadNotice)
      firstLoadNotice = show({ message: translate('memo_list.sync_tip'), duration: 0 })
  })
  eventBus.on('sync-finish', () => {
    reloadCounts()
    if (firstLoadNotice) hide(firstLoadNotice)
    firstLoadNotice = null
  })
  eventBus.on('sync-app-finish', () => {
    reloadCounts()
    void useRootStore().loadNotificationUnreadPreview()
  })
  eventBus.on('sync-memo', (reason) => {
    console.info('app-sync', reason)
    void DBUtil.sync()
  })
  whenIdle(() => void DBUtil.sync(true), FIRST_SYNC_WAIT_MS)
}
