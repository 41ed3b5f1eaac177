import { computed, onMounted, ref } from 'vue'
import { DBUtil } from '@web/data'
import { useBusEvents } from '@web/services'
import { useRootStore } from '@web/store'

/**
 * Whether the account's memos have yet to come. Right after signing in, a list that called itself empty would
 * frighten somebody who has written for years.
 */
export function useFirstMemos() {
  const root = useRootStore()
  const isNothingRead = ref(false)
  const hasSynced = ref(false)
  const end = () => (hasSynced.value = true)
  useBusEvents({ 'sync-finish': end, 'sync-app-finish': end })
  onMounted(async () => (isNothingRead.value = (await DBUtil.getLastSyncTime()) === '0'))
  return computed(() => isNothingRead.value && !hasSynced.value && root.isOnLine)
}
