/**
 * The way from a finished insight into a conversation with the agent. Where the agent has to be set up first, the
 * follow-up record remembers the insight, and the agent's views go on from there.
 */
import {
  agentApi,
  canonicalInsightId,
  contextInsightId,
  saveFollowupReturn,
  useAgentChatStore,
} from '@web/agent'
import { snackbarService } from '@web/kit'
import { passAiGate } from '@web/shell/ai'
import { translate } from '@web/shell/i18n'
import { closeSheet, openSheet } from '@web/shell/sheets'
import { shouldShowContinueIntro } from './marks'

export interface ContinuedInsight {
  insightId: string
  chatId: string
  /** The service may be asked which insight a chat id means. */
  contextLookup: boolean
}

const INSIGHT_SHEETS = ['insight_history', 'insight', 'memo_insight', 'insight_continue_intro'] as const

const tellDeleted = () => snackbarService.show(translate('components.memoInsight.continue.deleted'))

/** The agent's sheet shows the chat itself in a narrow window, and opens the panel in a wide one. */
function goToAgent({ toChat = false } = {}) {
  INSIGHT_SHEETS.forEach(closeSheet)
  openSheet('agent_weixin', toChat ? { initialPage: 'chat' } : {}, { forceOpen: true })
}

function introduce(insight: ContinuedInsight, insightId = insight.insightId) {
  saveFollowupReturn(insight.insightId || insight.chatId, undefined, insightId)
  openSheet('insight_continue_intro', insight, { forceOpen: true })
}

/** The button below a report. */
export async function continueWithAgent(insight: ContinuedInsight): Promise<void> {
  if (!(await passAiGate())) return
  if (shouldShowContinueIntro()) return introduce(insight)
  if (!insight.insightId && !insight.contextLookup) return goToAgent()
  const { status, context } = await useAgentChatStore().continueInsight(insight)
  if (status === 'chat') goToAgent({ toChat: true })
  else if (status === 'intro') introduce(insight, context?.insight_id)
  else if (status === 'deleted') tellDeleted()
  else if (status === 'unavailable')
    snackbarService.show(translate('components.memoInsight.continue.unavailable'))
}

async function resolveInsightId({ insightId, chatId, contextLookup }: ContinuedInsight): Promise<string> {
  if (canonicalInsightId(insightId) || !contextLookup || !chatId) return canonicalInsightId(insightId)
  const outcome = await agentApi.getInsightContext({ chat_id: chatId })
  return outcome.kind === 'done' ? contextInsightId(outcome.data) : ''
}

/** The button of the introduction. True when the user has gone on to the agent. */
export async function continueFromIntro(
  insight: ContinuedInsight,
  isStillWanted: () => boolean,
): Promise<boolean> {
  const insightId = await resolveInsightId(insight)
  if (!isStillWanted()) return false
  if (!insightId && !insight.contextLookup) {
    goToAgent()
    return true
  }

  const agent = useAgentChatStore()
  const { status } = await agent.continueInsight({ insightId, chatId: insight.chatId })
  if (!isStillWanted()) return false
  if (status === 'deleted') {
    tellDeleted()
    return false
  }
  if (status !== 'chat') saveFollowupReturn(insight.insightId || insight.chatId, undefined, insightId)
  goToAgent({ toChat: status === 'chat' || (await agent.resumePendingInsightFollowup()) })
  return true
}
