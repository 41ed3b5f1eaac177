import { computed, onMounted, ref } from 'vue'
import { DBUtil } from '@web/data'
import { useBusEvents } from '@web/services'
import { useRootStore } from '@web/store'

/**
 * Whether the account's memos have yet to come. Right after signing in, a list that called itself empty would
 * frighten somebody who has written for years. The first ones are shown as they arrive, before all others.
 */
export function useFirstMemos(show: () => void) {
  const root = useRootStore()
  const isNothingRead = ref(false)
  const hasSynced = ref(false)
  const areAwaited = computed(() => isNothingRead.value && !hasSynced.value && root.isOnLine)
  const end = () => (hasSynced.value = true)
  useBusEvents({
    'memo-list-updated': () => areAwaited.value && show(),
    'sync-finish': end,
    'sync-app-finish': end,
  })
  onMounted(async () => (isNothingRead.value = (await DBUtil.getLastSyncTime()) === '0'))
  return areAwaited
}
