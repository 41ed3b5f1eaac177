/**
 * Requests for what this client does in another way, or doesn't show: it renames tags and deletes their memos in the
 * local database, and has no page for the hints that the agent gives by itself, nor for the past runs of a reminder.
 * A view that comes without that database, or brings such a page, begins here.
 */
import type { Parameters } from '@common/service/signature'
import { ApiClient } from '../pageServices'
import { escapeHtml } from '../text'
import { servicePath } from './addresses'

export const remoteTags = {
  renameTagOnServer: (oldTag: string, newTag: string) =>
    ApiClient.post('/tag/rename', { old_tag: escapeHtml(oldTag), new_tag: escapeHtml(newTag) }),
  deleteTagMemos: (parameters: Parameters) => ApiClient.put('/tag/memo/delete', parameters),
}

const HINTS = '/agent/proactive-hooks'

export const remoteAgent = {
  getProactiveHooksSettings: (parameters: Parameters = {}) => ApiClient.get(`${HINTS}/settings`, parameters),
  updateProactiveHooksSettings: (parameters: Parameters) => ApiClient.put(`${HINTS}/settings`, parameters),
  updateProactiveHooksRemindAt: (parameters: Parameters) => ApiClient.put(`${HINTS}/remind-at`, parameters),
  getCronTask: (id: string) => ApiClient.get(servicePath`/agent/cron-tasks/${id}`),
  createCronTask: (parameters: Parameters) => ApiClient.post('/agent/cron-tasks', parameters),
  getCronTaskExecutions: (id: string, parameters: Parameters = {}) =>
    ApiClient.get(servicePath`/agent/cron-tasks/${id}/executions`, parameters),
}
