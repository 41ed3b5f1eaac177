import type { Parameters } from '@common/service/signature'
import { ApiClient, servicePath } from '@web/services'
import type { AgentAppStatus, AgentInitialization, AgentSettings } from './records'

const SILENT = { silent: true }

/** The agent's settings, its reminders, and its link to WeChat. */
export const agentApi = {
  getInitializationStatus: (query?: Parameters) =>
    ApiClient.get<Partial<AgentInitialization>>('/agent/initialization', query, SILENT),
  getInsightContext: (query?: Parameters) => ApiClient.get('/agent/insight-context', query, SILENT),
  getAppStatus: (query?: Parameters) => ApiClient.get<AgentAppStatus>('/agent/app/status', query, SILENT),
  initialize: (parameters?: Parameters) => ApiClient.post('/agent/initialize', parameters),
  getQuota: (query?: Parameters) => ApiClient.get('/agent/quota', query, SILENT),
  getSettings: (query?: Parameters) =>
    ApiClient.get<Partial<AgentSettings>>('/agent/settings', query, SILENT),
  updateSettings: (settings: Parameters) =>
    ApiClient.put<Partial<AgentSettings>>('/agent/settings', settings, SILENT),
  /** Says that the user now begins with the agent, and where they came from. */
  requestOnboarding: (entrySource = 'agent_home') =>
    ApiClient.post(
      '/agent/onboarding',
      { entry_source: entrySource, platform: 'web' },
      { silent: true, forceWebPlatform: true },
    ),

  getWeixinBinding: (query?: Parameters) => ApiClient.get('/agent/weixin/binding', query),
  startWeixinLogin: (parameters?: Parameters) => ApiClient.post('/agent/weixin/login/start', parameters),
  getWeixinLoginStatus: (parameters?: Parameters) => ApiClient.post('/agent/weixin/login/status', parameters),
  unbindWeixin: (query?: Parameters) => ApiClient.delete('/agent/weixin/binding', query, SILENT),

  getProactiveHooksSettings: (query?: Parameters) => ApiClient.get('/agent/proactive-hooks/settings', query),
  updateProactiveHooksSettings: (settings: Parameters) =>
    ApiClient.put('/agent/proactive-hooks/settings', settings),
  updateProactiveHooksRemindAt: (time: Parameters) => ApiClient.put('/agent/proactive-hooks/remind-at', time),

  listCronTasks: (query?: Parameters) => ApiClient.get('/agent/cron-tasks', query),
  getCronTask: (id: string, query?: Parameters) => ApiClient.get(servicePath`/agent/cron-tasks/${id}`, query),
  createCronTask: (task: Parameters) => ApiClient.post('/agent/cron-tasks', task),
  updateCronTask: (id: string, task: Parameters) => ApiClient.put(servicePath`/agent/cron-tasks/${id}`, task),
  deleteCronTask: (id: string, query?: Parameters) =>
    ApiClient.delete(servicePath`/agent/cron-tasks/${id}`, query),
  getCronTaskExecutions: (id: string, query?: Parameters) =>
    ApiClient.get(servicePath`/agent/cron-tasks/${id}/executions`, query),
  listBuiltinCronTasks: (query?: Parameters) => ApiClient.get('/agent/cron-tasks/builtin', query),
  updateBuiltinCronTask: (key: string, task: Parameters) =>
    ApiClient.put(servicePath`/agent/cron-tasks/builtin/${key}`, task),
}
