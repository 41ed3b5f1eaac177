/*
 * Handles links to the agent that are opened in the client. Page links open the matching sheet, or
 * go on to the chat. A scheduled task's link passes the AI gate, has the agent respond in the
 * background and then opens the conversation, or a snackbar says why it failed.
 */
import {
  agentErrorCode,
  agentResponsesApi,
  messageOf,
  openAgentChatLink,
  openAgentWeixinSheet,
} from '@web/agent'
import { snackbarService } from '@web/kit'
import { guardAiDisabledEntry, handleAiDisabledApiError, passAiGate } from '@web/shell/ai'
import type { AppLink } from '@web/shell/features'
import { translate } from '@web/shell/i18n'
import { openAppLink } from '@web/shell/links'
import { closeAllSheets, openSheet } from '@web/shell/sheets'

/** Inside the client, links to the agent's pages open its sheets. */
export async function openAgentPageLink(link: AppLink): Promise<unknown> {
  // Handed on before the AI check and before any sheet is closed.
  if (link.path === '/labs/agent-chat') return openAgentChatLink(link)
  // Comes before `closeAllSheets`, so a link stopped here leaves the open sheets alone.
  if (guardAiDisabledEntry('deeplink')) return
  closeAllSheets()
  if (link.path === '/labs/agent-intro') return openSheet('agent_weixin_intro', { source: 'notification' })
  return openAgentWeixinSheet(link.path === '/labs/agent-skill' ? { initialTab: 'skills' } : {})
}

/**
 * Ids from the press until the run has ended, shared by all calls.
 */
const cronRunsInFlight = new Set<string>()

/** Has the agent answer for one run of a scheduled task, and shows that conversation. */
export async function openCronExecutionLink(id = ''): Promise<void> {
  if (!id || cronRunsInFlight.has(id)) return
  // Added before the first `await`, or a second press could slip in while the gate is asking.
  cronRunsInFlight.add(id)
  try {
    if (await passAiGate('notification')) await runTask(id)
  } finally {
    // Also after a refusal or an error, so that the link can be pressed again.
    cronRunsInFlight.delete(id)
  }
}

async function runTask(id: string): Promise<unknown> {
  const outcome = await agentResponsesApi.createResponse({
    cron_execution_id: id,
    background: true,
    stream: false,
  })
  if (outcome.kind === 'done') {
    const conversation = outcome.data.conversation?.id
    // Encoded, because an id such as `a&b` would otherwise end at the `&`.
    return conversation && openAppLink(`kovra://agent?conversation_id=${encodeURIComponent(conversation)}`)
  }
  const code = agentErrorCode(outcome)
  // Leaves before the snackbar, since this case has its own handler.
  if (code === 'ai_disabled') return handleAiDisabledApiError('notification')
  // A failure with status 409 counts as unavailable whatever its code.
  const isUnavailable =
    code === 'cron_trigger_unavailable' || (outcome.kind === 'failed' && outcome.status === 409)
  return snackbarService.error(
    isUnavailable
      ? translate('aiMasterSwitch.cronUnavailable')
      : messageOf(outcome, translate('web_app.homeNotice.link_cron_failed')),
  )
}
