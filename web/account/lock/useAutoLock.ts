import { onScopeDispose, watch } from 'vue'
import { useRoute } from 'vue-router'
import { host, useListener } from '@web/services'
import { lockOnWindowLeave } from '@web/shell/lock'
import { pageStorage, useRootStore } from '@web/store'
import { watchIdle } from './idleWatch'

/** Locks as the user has chosen: after so many idle minutes, or, for 0, whenever the page is left. */
export function useAutoLock(): void {
  const root = useRootStore()
  const route = useRoute()

  watch(
    () => (!root.lock ? Number(root.passwordCode) : 0),
    (minutes, _, onCleanup) => minutes > 0 && onCleanup(watchIdle(minutes * 60_000, () => root.setLock(1))),
    { immediate: true },
  )

  function lockBeforeUnload(event: BeforeUnloadEvent) {
    // A sealed page is signing out.
    if (Number(root.passwordCode) !== 0 || root.lock || pageStorage.isSealed) return
    if (host.kind === 'desktop') return root.setLock(1)
    root.lockPage()
    event.preventDefault()
  }
  useListener(window, 'beforeunload', lockBeforeUnload)

  // The home page hears the host by itself.
  onScopeDispose(
    host.listen('main-process-messages', ({ type }) => {
      if (type === 'lock-on-window-leave' && route.name !== 'mine') lockOnWindowLeave()
    }),
  )
}
