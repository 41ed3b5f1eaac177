/**
 * From nothing to a conversation on screen.
 *
 * unknown -> not set up -> (the user asks for it) initializing, asked every two seconds -> set up. Then the first of
 * these opens: the conversation that was asked for, that of an insight, the last one, the newest, the greeting.
 */
import { ref } from 'vue'
import { environment, type TimerHandle } from '@web/services'
import { agentApi } from '../protocol/agentApi'
import { AGENT_ERROR_INIT_IN_PROGRESS, agentErrorCode } from '../protocol/agentErrors'
import { hasGreeting, normalizeOnboardingResult, shouldApplyOnboarding } from '../protocol/agentOnboarding'
import { trimmed } from '../protocol/loose'
import type { AgentSession } from '../protocol/records'
import type { Account } from './account'
import { followupReturnId, onboardingEntrySource } from './agentInsightFollowup'
import type { Answering } from './answering'
import type { ChatState } from './chatState'
import type { Conversations } from './conversations'
import type { Inbox } from './inbox'
import type { Insights } from './insights'

interface Pieces {
  account: Account
  answering: Answering
  conversations: Conversations['members']
  inbox: Inbox['members']
  insights: Insights
}

interface OpeningOptions {
  sessionId?: string
}

const POLL_MS = 2000
export const ONBOARDING_FAILED = 'agent_onboarding_failed'

function hasContent(session: AgentSession): boolean {
  const { response_count, responses_count, message_count, messages_count } = session
  const counts = [response_count, responses_count, message_count, messages_count].filter(
    (count) => count !== undefined,
  )
  if (counts.length > 0) return counts.some((count) => Number(count) > 0)
  return Boolean(session.last_response_id || session.active_response_id || session.last_message_at)
}

export function createBootstrap(
  state: ChatState,
  { account, answering, conversations, inbox, insights }: Pieces,
) {
  const { epoch, generation, currentConversationId } = state
  const { clock } = environment
  const { initializing, isInitialized } = account
  const bootstrapping = ref(false)
  const showStarterPrompts = ref(false)
  let pollTimer: TimerHandle

  async function runOnboarding(): Promise<void> {
    // Whatever the user does meanwhile ends the epoch, and so does a second run.
    epoch.end()
    const isCurrent = epoch.note()
    const outcome = await agentApi.requestOnboarding('agent_home')
    if (!isCurrent()) return
    const result = outcome.kind === 'done' ? normalizeOnboardingResult(outcome.data) : null
    if (!result || !shouldApplyOnboarding(result, {}) || (hasGreeting(result) && !result.conversationId))
      return state.setError(result ? '' : outcome.message, ONBOARDING_FAILED)
    showStarterPrompts.value = result.showStarterPrompts
    if (!hasGreeting(result)) return

    const { conversationId, responseId, responseStatus } = result
    await conversations.selectSession(conversationId)
    if (currentConversationId.value !== conversationId) return
    const isShown = state.messages.value.some((message) => message.responseId === responseId)
    if (responseId && responseStatus === 'in_progress' && !isShown) {
      state.sequenceByResponseId[responseId] = 0
      answering.resume(responseId)
    }
    void inbox.refreshSessions()
  }

  async function restoreLastConversation(): Promise<void> {
    const isCurrent = generation.note()
    const last = conversations.readLastSession()
    if (currentConversationId.value || last?.id === '') return
    if (last) {
      await conversations.openSessionByQueryId(last.id)
      // One that could not be reached is still the last one.
      if (!isCurrent() || state.sessionDetail.value || state.errorCode.value === 'session_load_failed') return
      conversations.startNewConversation()
    }
    const newest = inbox.allSessions.value.find(hasContent)
    await (newest
      ? conversations.selectSession(newest.conversation_id, { channel: newest.channel })
      : runOnboarding())
  }

  async function openInitialConversation({ sessionId }: OpeningOptions): Promise<void> {
    const isCurrent = generation.note()
    await Promise.all([account.refreshSettings(), inbox.refreshSessions(), account.refreshQuota()])
    if (!isCurrent()) return
    const insight = state.pendingInsight.value
    if (trimmed(sessionId)) await conversations.openSessionByQueryId(sessionId!)
    else if (followupReturnId()) await insights.resumePendingInsightFollowup()
    else if (insight) await conversations.openSessionByQueryId(insight.conversation_id)
    else await restoreLastConversation()
  }

  /** The chat takes no input and no queued work until its conversation is there. */
  async function whileBootstrapping(step: () => Promise<void>): Promise<void> {
    const isCurrent = generation.note()
    bootstrapping.value = true
    try {
      await step()
    } finally {
      if (isCurrent()) bootstrapping.value = false
    }
  }

  /** Asks whether the agent is set up, and goes on by the answer. While it is being set up, it asks again. */
  async function followInitialization(options: OpeningOptions, { isPoll = false } = {}): Promise<void> {
    const isCurrent = generation.note()
    clock.clearTimeout(pollTimer)
    const before = account.initialization.value
    const now = await account.fetchInitialization({ silent: initializing.value })
    if (!isCurrent()) return
    const isUnanswered = now === before && initializing.value
    initializing.value = !isInitialized.value && (now?.status === 'initializing' || isUnanswered)
    if (initializing.value) pollLater(options)
    else if (isInitialized.value) await whileBootstrapping(() => openInitialConversation(options))
    else if (isPoll) state.setError('', 'agent_initialization_failed')
  }

  function pollLater(options: OpeningOptions): void {
    pollTimer = clock.setTimeout(() => void followInitialization(options, { isPoll: true }), POLL_MS)
  }

  async function initializeAgent(options: OpeningOptions = {}) {
    const isCurrent = generation.note()
    state.clearError()
    initializing.value = true
    const outcome = await agentApi.initialize(onboardingEntrySource())
    if (!isCurrent()) return
    if (outcome.kind === 'done') return followInitialization(options)
    if (agentErrorCode(outcome) === AGENT_ERROR_INIT_IN_PROGRESS) return pollLater(options)
    initializing.value = false
    if (outcome.kind === 'failed') return state.setError('', 'agent_initialization_failed')
    state.showFailure(outcome)
    await followInitialization(options)
  }

  return {
    reset() {
      clock.clearTimeout(pollTimer)
      bootstrapping.value = initializing.value = false
    },
    members: {
      bootstrapping,
      showStarterPrompts,
      /** When the service cannot be asked, `initialization` stays null and the error says why. */
      bootstrap(options: OpeningOptions = {}): Promise<void> {
        state.clearError()
        return whileBootstrapping(() => followInitialization(options))
      },
      initializeAgent,
      async retryOnboarding(): Promise<void> {
        if (state.errorCode.value !== ONBOARDING_FAILED) return
        state.clearError()
        await runOnboarding()
      },
    },
  }
}
