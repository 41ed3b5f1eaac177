import { computed, ref, watch } from 'vue'
import { useTimer } from '@web/services'

/** A change that waits longer for the service has not got through. */
const FAILED_AFTER_MS = 20_000
const SYNCED_SHOWN_MS = 1500

/** What the header says about the memo's way to the service. The main window does the syncing. */
export function useSyncBadge(isPending: () => boolean, isOnline: () => boolean) {
  const step = ref<'' | 'syncing' | 'synced' | 'failed'>('')
  const timer = useTimer()

  function showUntil(now: typeof step.value, then: typeof step.value, afterMs: number) {
    step.value = now
    timer.start(() => (step.value = then), afterMs)
  }
  const watchSync = () => showUntil('syncing', 'failed', FAILED_AFTER_MS)

  watch(isPending, (isWaiting) => (isWaiting ? watchSync() : showUntil('synced', '', SYNCED_SHOWN_MS)))

  return { syncState: computed(() => (isPending() && !isOnline() ? 'failed' : step.value)), watchSync }
}
