import { DBUtil } from '@web/data'
import { isAnySurfaceOpen, messageBoxConfirm } from '@web/kit'
import { eventBus, networkManager } from '@web/services'
import { isWriting } from '@web/services/page/writing'
import { useRootStore, writeDraftsAgain } from '@web/store'
import type { HostMessageHandlers } from '../features'
import { translate } from '../i18n'
import { openAppLink, openDeepLink } from '../links'
import { isPageLocked, lockOnWindowLeave } from '../lock'
import { signOut } from '../signOut'

/** A window that was just shown has more urgent things to do. */
const SYNC_DELAY_MS = 500

const later = (run: () => void) => void setTimeout(run, SYNC_DELAY_MS)
const syncSoon = () => later(() => eventBus.emit('sync-memo', 'ipc-manual-sync'))

/** Whoever has a sheet open, or writes somewhere else, goes on there, once the page is unlocked. */
const isBusyElsewhere = () => isPageLocked() || isAnySurfaceOpen() || isWriting()

export const mainWindowMessages: HostMessageHandlers = {
  sync: syncSoon,
  'sync-now': syncSoon,
  reload: () => location.reload(),
  logout: signOut,

  async clear() {
    const isAgreed = await messageBoxConfirm(translate('app.clearCache'), {
      title: translate('app.update.tip'),
      type: 'warning',
    })
    if (isAgreed) await useRootStore().clearCache()
  },

  'main-window-show'(hotkeys) {
    void networkManager.forceFullCheck()
    later(() => {
      eventBus.emit('sync-memo', 'ipc-main-window-show')
      if (!isBusyElsewhere()) eventBus.emit('editFocus')
      if (hotkeys) useRootStore().saveHotkeys(hotkeys)
    })
  },

  openMemo: (slug) => slug && eventBus.emit('open-memo', { memo_id: slug }),
  'open-deep-link': (link) => link && openDeepLink(link),
  'open-notice': (link) => link && openAppLink(link),
  tagClicked: (tag) => eventBus.emit('tagClicked', tag),

  'lock-on-window-leave': lockOnWindowLeave,

  /** What is not synced stays queued for the next start; the log tells how much that was. */
  async 'before-app-quit'(wasDiskFull) {
    if (wasDiskFull) writeDraftsAgain()
    for (const action of await DBUtil.getPendingActions())
      console.log('待同步memo', 'content' in action ? { ...action, content: '*' } : action)
  },
}
