/**
 * The client is locked in all its windows and tabs at once. The page of the main window then holds the lock screen and
 * nothing of the user's. A small window is covered, and goes on as it was once the lock is opened.
 */
import { type Ref, watch } from 'vue'
import { isSecondaryWindowUrl } from '@common/pages/windowRoutes'
import { hideSurfaces, snackbarService } from '@web/kit'
import { eventBus, host } from '@web/services'
import { useRootStore } from '@web/store'

declare module 'vue-router' {
  interface RouteMeta {
    /** It shows nothing of the user's: a quick note, or where the lock screen leads. */
    showsWhileLocked?: boolean
  }
}

/** In a browser their pages are tabs like any other. */
const isSmallWindow = (): boolean => host.kind === 'desktop' && isSecondaryWindowUrl(location.href)

/** A visitor has nothing to hide. */
export const isClientLocked = (): boolean => Boolean(useRootStore().lock && useRootStore().me)

/** Whether the page has a lock screen of its own. */
export const canLockPage = (): boolean => Boolean(useRootStore().me) && !isSmallWindow()

export const isPageLocked = (): boolean => isClientLocked() && !isSmallWindow()

export const isWindowCovered = (): boolean => isClientLocked() && isSmallWindow()

/** The host opens no window with memos meanwhile. */
export function tellHostOfLock(): void {
  if (!isSmallWindow())
    watch(isClientLocked, (isLocked) => host.send('appLock', isLocked), { immediate: true })
}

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

/**
 * Keeps what a small window holds from the eye, the keys and the focus. It stays where it is, so that a text goes on
 * where its writer was.
 */
export function coverWindowWhenLocked(isCovered: Ref<boolean>): void {
  let focused: Element | null = null
  watch(
    isCovered,
    (isOn) => {
      if (isOn) {
        focused = document.activeElement
        for (const media of document.querySelectorAll<HTMLMediaElement>('audio, video')) media.pause()
      }
      document.documentElement.toggleAttribute('data-kovra-covered', isOn)
      if (!isOn && focused instanceof HTMLElement) focused.focus({ preventScroll: true })
    },
    // At once: the cover itself may still have to load.
    { immediate: true, flush: 'sync' },
  )
}

/** The lock mode "0" locks whenever the window is left. */
export function lockOnWindowLeave(): void {
  const root = useRootStore()
  if (Number(root.passwordCode) !== 0) return
  eventBus.emit('lock-defer-touch-id')
  root.setLock(1)
}
