import { readonly, ref } from 'vue'
import { DBUtil } from '@web/data'
import { useBusEvents } from '@web/services'

/** Whether a sync runs in this page, for views that show it. */
export function useSync() {
  const isSyncing = ref(DBUtil.isSyncing)
  const end = () => (isSyncing.value = false)
  useBusEvents({ 'sync-start': () => (isSyncing.value = true), 'sync-finish': end, 'sync-app-finish': end })
  return { isSyncing: readonly(isSyncing) }
}
