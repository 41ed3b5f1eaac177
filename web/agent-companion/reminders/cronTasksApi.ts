import { ApiClient, servicePath } from '@web/services'

export type TaskChange = {
  enabled?: boolean
  schedule_type?: 'cron'
  schedule_expr?: string
  timezone?: string
}

/** The service expects this zone of every client, wherever it is. */
export const repeating = (schedule_expr: string): TaskChange => ({
  schedule_type: 'cron',
  schedule_expr,
  timezone: 'Asia/Shanghai',
})

export const cronTasksApi = {
  listBuiltinCronTasks: () => ApiClient.get('/agent/cron-tasks/builtin'),
  updateBuiltinCronTask: (key: string, change: TaskChange) =>
    ApiClient.put(servicePath`/agent/cron-tasks/builtin/${key}`, change),

  /** Those that the agent made because the user asked. */
  listCronTasks: () =>
    ApiClient.get('/agent/cron-tasks', { source: 'tool', status: 'all', include_builtin: false }),
  updateCronTask: (id: string, change: TaskChange) =>
    ApiClient.put(servicePath`/agent/cron-tasks/${id}`, change),
  deleteCronTask: (id: string) => ApiClient.delete(servicePath`/agent/cron-tasks/${id}`),
}
