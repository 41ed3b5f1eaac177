import { computed, ref } from 'vue'
import { DBUtil } from '@web/data'
import { useBusEvents } from '@web/services'

/** A task under `withSyncGuard`. All views of the page see it. */
const isGuarded = ref(false)

/** Whether a sync runs in this page, for views that show it. */
export function useSync() {
  const isRunning = ref(DBUtil.isSyncing)
  const isSyncing = computed(() => isRunning.value || isGuarded.value)
  const end = () => (isRunning.value = false)
  useBusEvents({ 'sync-start': () => (isRunning.value = true), 'sync-finish': end, 'sync-app-finish': end })

  /** Runs a task that must not meet a sync, or another such task. For tools that change many memos at once. */
  async function withSyncGuard<Result>(task: () => Promise<Result>): Promise<Result> {
    if (isSyncing.value) {
      console.warn('同步操作已在进行中')
      throw new Error('同步操作已在进行中')
    }
    isGuarded.value = true
    try {
      return await task()
    } catch (error) {
      console.error('同步操作出错:', error)
      throw error
    } finally {
      isGuarded.value = false
    }
  }

  return { isSyncing, withSyncGuard }
}
