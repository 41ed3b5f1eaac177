/** While the main window is locked, its page holds the lock screen and nothing of the user's. */
import { type Ref, watch } from 'vue'
import { isSecondaryWindowUrl } from '@common/pages/windowRoutes'
import { hideSurfaces, snackbarService } from '@web/kit'
import { eventBus } from '@web/services'
import { useRootStore } from '@web/store'

declare module 'vue-router' {
  interface RouteMeta {
    /** It shows nothing of the user's, and the lock screen leads there. */
    showsWhileLocked?: boolean
  }
}

/** The small windows are never locked, and a visitor has nothing to hide. */
export const canLockPage = (): boolean => Boolean(useRootStore().me) && !isSecondaryWindowUrl(location.href)

export const isPageLocked = (): boolean => Boolean(useRootStore().lock) && canLockPage()

/** Sends away what lies over the page outside of every view. Call it from the page's root component. */
export function clearPageWhenLocked(isLockShown: Ref<boolean>): void {
  watch(
    isLockShown,
    (isLocked) => {
      hideSurfaces(isLocked)
      if (!isLocked) return
      snackbarService.hideAll()
      // The editor has gone, and left a draft: the list must not come back dimmed for it.
      useRootStore().setEditMemoSlug('')
    },
    // The views have gone by then, and with them their sheets, which might ask before they close.
    { flush: 'post', immediate: true },
  )
}

/** The lock mode "0" locks whenever the window is left. */
export function lockOnWindowLeave(): void {
  const root = useRootStore()
  if (Number(root.passwordCode) !== 0) return
  eventBus.emit('lock-defer-touch-id')
  root.setLock(1)
}
