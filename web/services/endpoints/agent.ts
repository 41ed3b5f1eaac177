/*
 * Maps each call about the agent to one path and verb of the ApiClient it is given, and returns
 * whatever that client answers. It holds no state and checks no input; ids and keys enter a path
 * only through servicePath, which encodes them.
 */
import type { Parameters } from '@common/service/signature'
import { servicePath } from '../api/addresses'
import type { ApiClient } from '../api/apiClient'

/**
 * One object shared by many calls, so it must not be changed; calls that leave it out get the
 * client's default behaviour.
 */
const SILENT = { silent: true }

/** The agent's settings, its reminders, and its link to WeChat. */
export function createAgentApi({ get, post, put, delete: remove }: ApiClient) {
  return {
    getInitializationStatus: (query?: Parameters) => get('/agent/initialization', query, SILENT),
    getInsightContext: (query?: Parameters) => get('/agent/insight-context', query, SILENT),
    getAppStatus: (query?: Parameters) => get('/agent/app/status', query, SILENT),
    initialize: (parameters?: Parameters) => post('/agent/initialize', parameters),
    getQuota: (query?: Parameters) => get('/agent/quota', query, SILENT),
    getSettings: (query?: Parameters) => get('/agent/settings', query, SILENT),
    updateSettings: (settings: Parameters) => put('/agent/settings', settings, SILENT),
    /** Says that the user now begins with the agent, and where they came from. */
    requestOnboarding: (entrySource = 'agent_home') =>
      post(
        '/agent/onboarding',
        { entry_source: entrySource, platform: 'web' },
        { silent: true, forceWebPlatform: true },
      ),

    getWeixinBinding: (query?: Parameters) => get('/agent/weixin/binding', query),
    startWeixinLogin: (parameters?: Parameters) => post('/agent/weixin/login/start', parameters),
    // Asked with POST, unlike the other status calls here, which use GET.
    getWeixinLoginStatus: (parameters?: Parameters) => post('/agent/weixin/login/status', parameters),
    // The client's delete goes by the name remove here, because delete is a reserved word and
    // cannot name a variable.
    unbindWeixin: (query?: Parameters) => remove('/agent/weixin/binding', query, SILENT),

    getProactiveHooksSettings: (query?: Parameters) => get('/agent/proactive-hooks/settings', query),
    updateProactiveHooksSettings: (settings: Parameters) => put('/agent/proactive-hooks/settings', settings),
    updateProactiveHooksRemindAt: (time: Parameters) => put('/agent/proactive-hooks/remind-at', time),

    listCronTasks: (query?: Parameters) => get('/agent/cron-tasks', query),
    // A slash in the id is encoded, so the id stays a single segment of the path. The id "builtin"
    // would still give the same path as listBuiltinCronTasks.
    getCronTask: (id: string, query?: Parameters) => get(servicePath`/agent/cron-tasks/${id}`, query),
    createCronTask: (task: Parameters) => post('/agent/cron-tasks', task),
    updateCronTask: (id: string, task: Parameters) => put(servicePath`/agent/cron-tasks/${id}`, task),
    deleteCronTask: (id: string, query?: Parameters) => remove(servicePath`/agent/cron-tasks/${id}`, query),
    getCronTaskExecutions: (id: string, query?: Parameters) =>
      get(servicePath`/agent/cron-tasks/${id}/executions`, query),
    listBuiltinCronTasks: (query?: Parameters) => get('/agent/cron-tasks/builtin', query),
    // Built-in tasks are addressed by key under a path of their own, and can be listed and updated
    // here but not created or deleted.
    updateBuiltinCronTask: (key: string, task: Parameters) =>
      put(servicePath`/agent/cron-tasks/builtin/${key}`, task),
  }
}
