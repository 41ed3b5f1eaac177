/*
 * Each call becomes one request through ApiClient, whose result is handed back unchanged. No state
 * is kept here and no order is needed between the calls. The type arguments only describe the data
 * that is hoped for; nothing is checked at this point, so callers must allow for missing fields.
 */
import type { Parameters } from '@common/service/signature'
import { ApiClient } from '@web/services'
import type { AgentAppStatus, AgentInitialization, AgentSettings } from './records'

/**
 * One object shared by the calls that pass it, so a change here reaches them all.
 */
const SILENT = { silent: true }

/** The agent as a whole: its setup, its settings and its points. */
export const agentApi = {
  getInitializationStatus: (query?: Parameters) =>
    ApiClient.get<Partial<AgentInitialization>>('/agent/initialization', query, SILENT),
  getInsightContext: (query?: Parameters) => ApiClient.get('/agent/insight-context', query, SILENT),
  getAppStatus: (query?: Parameters) => ApiClient.get<AgentAppStatus>('/agent/app/status', query, SILENT),
  listTasks: (query?: Parameters) => ApiClient.get<{ tasks?: unknown }>('/agent/cron-tasks', query, SILENT),
  // Passes no options, unlike the other calls here, so the client's defaults apply.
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
}
