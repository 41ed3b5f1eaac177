/** Going on with an insight in the chat, and finding the way back from its card to the report. */
import { computed } from 'vue'
import { ApiClient, type Outcome } from '@web/services'
import { agentApi } from '../protocol/agentApi'
import { agentErrorCode } from '../protocol/agentErrors'
import { dataIn, recordOf, trimmed } from '../protocol/loose'
import type { Account } from './account'
import {
  canonicalInsightId,
  canOpenInsightChat,
  clearFollowupReturn,
  followupReturnId,
  type InsightContext,
  isNumericInsightId,
  normalizeInsightCard,
  normalizeInsightContext,
  saveFollowupReturn,
} from './agentInsightFollowup'
import type { ChatState } from './chatState'
import type { Conversations } from './conversations'

export interface InsightContinuation {
  /** "chat": its conversation is on screen. "intro": the agent has to be set up first. */
  status: 'chat' | 'intro' | 'deleted' | 'unavailable' | 'missing' | 'canceled'
  context?: InsightContext
}

export interface InsightInspection {
  status: 'ok' | 'deleted' | 'error' | 'missing'
  context?: InsightContext
  focusTaskId?: string
}

const HISTORY_PAGE_SIZE = 100

const isGone = (outcome: Outcome) =>
  ['deleted', 'not_found'].includes(agentErrorCode(outcome)) ||
  (outcome.kind === 'refused' && outcome.code === 404) ||
  (outcome.kind === 'failed' && outcome.status === 404)

async function loadContext(id: string) {
  const query = isNumericInsightId(id) ? { insight_id: id } : { chat_id: id }
  const outcome = await agentApi.getInsightContext(query)
  const context = normalizeInsightContext(outcome.kind === 'failed' ? query : outcome.data)
  context.deleted ||= isGone(outcome)
  context.chat_id ||= query.chat_id ?? ''
  return { context, isKnown: outcome.kind === 'done' }
}

async function inspectInsightDetail(given: string): Promise<InsightInspection> {
  const id = trimmed(given)
  if (!id) return { status: 'missing' }
  const { context, isKnown } = await loadContext(id)
  if (context.deleted) return { status: 'deleted', context }
  if (!isKnown) return { status: 'error' }
  const insightId = context.insight_id || canonicalInsightId(id)
  const isIt = (task: Record<string, unknown>) =>
    (context.chat_id && trimmed(task.chat_id) === context.chat_id) ||
    (insightId && trimmed(task.insight_id ?? task.id) === insightId)

  for (let page = 1; ; page++) {
    const query = { page, page_size: HISTORY_PAGE_SIZE }
    const outcome = await ApiClient.callInsightV2<Record<string, unknown>>(
      'GET',
      '/memo/insight/history',
      query,
      { silent: true },
    )
    const data = dataIn(outcome)
    const tasks = [data.history, data.items, data.list].find(Array.isArray)?.map(recordOf)
    if (outcome.kind !== 'done' || !tasks) return { status: 'error' }
    const task = tasks.find(isIt)
    if (task) return { status: 'ok', context, focusTaskId: trimmed(task.task_id || task.id || task.chat_id) }
    const hasMore =
      data.has_more === true || data.has_next === true || page * HISTORY_PAGE_SIZE < Number(data.total)
    if (!hasMore) return { status: 'deleted', context }
    // A service that repeats a page would keep us here for ever.
    if (tasks.length === 0 || Number(data.page ?? data.current_page ?? page) !== page)
      return { status: 'error' }
  }
}

export function createInsights(state: ChatState, account: Account, conversations: Conversations) {
  async function continueInsight(
    { insightId, chatId }: { insightId?: string; chatId?: string },
    { returnId = '', skipReturn = false } = {},
  ): Promise<InsightContinuation> {
    const id = canonicalInsightId(insightId) || trimmed(chatId) || trimmed(insightId)
    if (!id) return { status: 'missing' }
    const isCurrent = state.generation.note()
    const [initialization, { context }] = await Promise.all([account.refreshAccess(), loadContext(id)])
    if (!isCurrent() || (returnId && returnId !== followupReturnId())) return { status: 'canceled' }
    context.insight_card ??= { insight_id: context.insight_id, chat_id: context.chat_id, title: '' }
    if (context.deleted) return { status: 'deleted', context }

    if (canOpenInsightChat(initialization, context)) {
      clearFollowupReturn()
      conversations.setPendingInsight(context)
      if (context.conversation_id) await conversations.members.selectSession(context.conversation_id)
      return isCurrent() ? { status: 'chat', context } : { status: 'canceled' }
    }
    if (!context.insight_id) return { status: 'unavailable', context }
    if (!skipReturn) saveFollowupReturn(context.chat_id || context.insight_id, undefined, context.insight_id)
    return { status: 'intro', context }
  }

  /** Takes up the insight that had to wait for the agent. Answers whether its conversation is on screen. */
  async function resumePendingInsightFollowup(): Promise<boolean> {
    const returnId = followupReturnId()
    const { status } = await continueInsight({ insightId: returnId }, { returnId, skipReturn: true })
    if (status === 'deleted') clearFollowupReturn()
    return status === 'chat'
  }

  return {
    insightCard: computed(
      () =>
        normalizeInsightCard(state.sessionDetail.value?.insight_card) ??
        normalizeInsightCard(state.pendingInsight.value?.insight_card),
    ),
    /** Empty where the conversation is not about one that was just chosen. */
    pendingInsightId: computed(
      () => state.pendingInsight.value?.insight_id || state.pendingInsight.value?.chat_id || '',
    ),
    continueInsight,
    resumePendingInsightFollowup,
    inspectInsightDetail,
  }
}

export type Insights = ReturnType<typeof createInsights>
