import { computed, ref, watch } from 'vue'
import { createPoller } from '@web/services'
import { HISTORY_PAGE_SIZE } from '../api/insightTasks'
import { keyOfEntry, useMemoInsightStore } from '../store/memoInsight'
import { isRunning, isUnviewed } from './rows'

const POLL_MS = 4000

/** The newest insights, kept current while some of them run, and the one that is chosen. */
export function useHistory(isShown: () => boolean, isDetailSeen: () => boolean) {
  const store = useMemoInsightStore()
  const state = ref<'loading' | 'loaded' | 'failed'>('loading')
  const chosenKey = ref<string>()
  const currentHistory = computed(() =>
    store.historyData.find((entry) => keyOfEntry(entry) === chosenKey.value),
  )

  /** Reads all that is shown again. */
  async function refresh({ silent = true } = {}) {
    const page_size = Math.max(store.historyData.length, HISTORY_PAGE_SIZE)
    const hasArrived = await store.fetchHistory({ page: 1, page_size, silent })
    void store.fetchTaskStatus()
    return hasArrived
  }

  /** Chooses the entry that the history was opened for, else the newest. True in the first case. */
  async function load(): Promise<boolean> {
    state.value = (await refresh({ silent: false })) ? 'loaded' : 'failed'
    const wanted = store.focusHistoryTaskId
    const focused = store.historyData.find(
      (entry) => wanted && [keyOfEntry(entry), entry.chat_id].includes(wanted),
    )
    if (focused) store.setFocusHistoryTaskId('')
    const [newest] = store.historyData
    chosenKey.value = focused ? keyOfEntry(focused) : (chosenKey.value ?? (newest && keyOfEntry(newest)))
    return !!focused
  }

  const showMore = () =>
    store.fetchHistory({ page: Math.floor(store.historyData.length / HISTORY_PAGE_SIZE) + 1, append: true })

  const poller = createPoller({ intervalMs: POLL_MS, ask: refresh, take: () => {} })
  watch(
    () => isShown() && store.historyData.some(isRunning),
    (polls) => (polls ? poller.start({ waitsFirst: true }) : poller.stop()),
    { immediate: true },
  )

  // Also an insight that finishes while the user is looking at it.
  watch(
    () =>
      isShown() &&
      isDetailSeen() &&
      currentHistory.value &&
      isUnviewed(currentHistory.value) &&
      currentHistory.value.task_id,
    (taskId) => taskId && store.openTaskDetail(taskId),
  )

  return { state, chosenKey, currentHistory, load, refresh, showMore }
}
