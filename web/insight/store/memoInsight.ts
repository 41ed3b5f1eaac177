import { defineStore } from 'pinia'
import type { InsightTaskRequest } from '@common/insight/records'
import { newerWins, type Outcome } from '@web/services'
import {
  deleteInsight,
  fetchInsightHistory,
  fetchInsightTask,
  fetchInsightTaskStatus,
  isInsightInProgress,
  normalizeInsightHistory,
  normalizeInsightTask,
  normalizeInsightTaskStatus,
  postInsightTask,
  postInsightTaskViewed,
  type HistoryQuery,
  type InsightTask,
} from '../api/insightTasks'
import { refreshGreetingStats } from '../home/greeting/greetingStats'

export type TaskStart =
  | { ok: true; task_id: string; stream_url: string; status: string }
  | { ok: false; runningLimit: boolean; message: string }

export const keyOfEntry = (entry: InsightTask): string =>
  entry.task_id || entry.chat_id || entry.memo_slug || ''
/** The service knows an entry by another of its names when it is to delete it. */
const deletionKeyOf = (entry: InsightTask) => entry.memo_slug || entry.chat_id || entry.task_id

/** A refusal reads as an answer with nothing in it. */
const unwrap = (outcome: Outcome) => (outcome.kind === 'done' ? outcome.data : null)

const beginStatus = newerWins()
const beginHistory = newerWins()

/** The insights that the service is writing and has written. Views refresh it: it doesn't poll. */
export const useMemoInsightStore = defineStore('memoInsight', {
  state: () => ({
    history: { data: [] as InsightTask[], hasMore: false, page: 1, total: 0, loading: false },
    taskStatus: normalizeInsightTaskStatus(null),
    /** Some are running or unseen, as of the last reading. */
    historyRedDot: false,
    /** The entry that the history shows when it opens next. */
    focusHistoryTaskId: '',
  }),
  persist: { pick: ['historyRedDot'] },
  getters: {
    historyData: ({ history }) => history.data,
    runningTasks: ({ taskStatus }) => taskStatus.running_tasks,
    unviewedTasks: ({ taskStatus }) => taskStatus.unviewed_tasks,
    showSidebarBadge: ({ taskStatus }) =>
      taskStatus.running_tasks.length + taskStatus.unviewed_tasks.length > 0,
  },
  actions: {
    setFocusHistoryTaskId(id = '') {
      this.focusHistoryTaskId = id
    },

    async fetchTaskStatus() {
      const isNewer = beginStatus()
      const outcome = await fetchInsightTaskStatus()
      if (outcome.kind === 'failed' || !isNewer()) return
      this.taskStatus = normalizeInsightTaskStatus(unwrap(outcome))
      this.historyRedDot = this.showSidebarBadge
    },

    async createInsightTask(request: InsightTaskRequest): Promise<TaskStart> {
      const outcome = await postInsightTask(request)
      if (outcome.kind !== 'done' || !outcome.data)
        return { ok: false, runningLimit: isInsightInProgress(outcome), message: outcome.message }
      void refreshGreetingStats()
      void this.fetchTaskStatus()
      const { task_id, stream_url, status = 'running' } = outcome.data
      return { ok: true, task_id: String(task_id ?? ''), stream_url, status }
    },

    /** False when the request failed, which leaves the list as it is. */
    async fetchHistory({
      append = false,
      silent = false,
      ...query
    }: HistoryQuery & { append?: boolean; silent?: boolean } = {}) {
      const isNewer = beginHistory()
      this.history.loading = true
      const outcome = await fetchInsightHistory(query, { silent })
      this.history.loading = false
      if (outcome.kind === 'failed') return false
      if (!isNewer()) return true
      const { history, has_more, page, total } = normalizeInsightHistory(unwrap(outcome))
      const kept = append ? this.history.data : []
      const known = new Set(kept.map(keyOfEntry).filter(Boolean))
      const data = [...kept, ...history.filter((entry) => !known.has(keyOfEntry(entry)))]
      this.history = { data, hasMore: has_more, page, total, loading: false }
      return true
    },

    /** A reading that is on its way began before this change, and must not undo it. */
    changeHistory(data: InsightTask[]) {
      beginHistory()()
      this.history.data = data
    },
    updateHistoryItem(key: string, changes: Partial<InsightTask>) {
      if (this.historyData.some((entry) => keyOfEntry(entry) === key))
        this.changeHistory(
          this.historyData.map((entry) => (keyOfEntry(entry) === key ? { ...entry, ...changes } : entry)),
        )
    },

    /** The entry leaves at once, and comes back when the service keeps it. */
    async deleteHistoryItem(entry: InsightTask) {
      const target = deletionKeyOf(entry)
      if (!target) return false
      const before = this.historyData
      this.changeHistory(before.filter((other) => deletionKeyOf(other) !== target))
      const isDeleted = (await deleteInsight(target, entry.source)).kind === 'done'
      if (!isDeleted) this.changeHistory(before)
      void this.fetchTaskStatus()
      return isDeleted
    },

    async clearHistory() {
      const before = this.historyData
      this.changeHistory([])
      if ((await deleteInsight('clear')).kind !== 'done') return this.changeHistory(before)
      await Promise.all([this.fetchHistory(), this.fetchTaskStatus()])
    },

    /** For a button that is about to show the history: it is being read before its sheet is drawn. */
    toggleHistory(isShown = false) {
      if (!isShown) return
      void this.fetchHistory({ page: 1 })
      void this.fetchTaskStatus()
    },

    /** It stays unseen, unless told otherwise. */
    async readTask(taskId: string, { mark_viewed = false } = {}) {
      return taskId ? normalizeInsightTask(unwrap(await fetchInsightTask(taskId, { mark_viewed }))) : null
    },

    async openTaskDetail(taskId: string) {
      const task = await this.readTask(taskId, { mark_viewed: true })
      if (task) this.updateHistoryItem(keyOfEntry(task), task)
      void this.fetchTaskStatus()
    },

    async markTaskViewed(taskId: string) {
      const isMarked = (await postInsightTaskViewed(taskId)).kind === 'done'
      if (isMarked) this.updateHistoryItem(taskId, { viewed: true })
      void this.fetchTaskStatus()
      return isMarked
    },
  },
})
