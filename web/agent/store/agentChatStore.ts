/**
 * The chat of one window, shared by everything that shows or feeds it. Its operations never reject: what goes
 * wrong stands in `errorMessage` and `errorCode`. The files beside this one each hold one of its subjects.
 */
import { defineStore } from 'pinia'
import { computed, onScopeDispose, ref, watch } from 'vue'
import { AGENT_ERROR_INIT_IN_PROGRESS, AGENT_ERROR_INIT_REQUIRED } from '../protocol/agentErrors'
import { createAccount, DEFAULT_SETTINGS } from './account'
import { createAnswering } from './answering'
import { createBanner } from './banner'
import { createBootstrap } from './bootstrap'
import { createChatState } from './chatState'
import { createConversations } from './conversations'
import { createDraft } from './draft'
import { createInbox } from './inbox'
import { createInsights } from './insights'
import { readLastSession, writeLastSession } from './lastSession'
import { createQueues } from './queues'
import { createReminders } from './reminders'
import { createVotes } from './votes'

export const useAgentChatStore = defineStore('agentChat', () => {
  const state = createChatState()
  const views = ref(0)
  const account = createAccount(state)
  const queues = createQueues()
  const draft = createDraft(state)
  // The lists may have been asked for just before it rang.
  const reminders = createReminders((): void => void inbox.members.refreshSessions({ silent: true }))
  const inbox = createInbox(state, (): void => {
    void banner.announceUnread()
    // Whoever has never talked with the agent has no reminders, and an answer may yet make one.
    const { allSessions, isAnsweredElsewhere } = inbox.members
    if (allSessions.value.length > 0 && !isAnsweredElsewhere.value) void reminders.members.refreshReminders()
  })
  const banner = createBanner(state, inbox)
  const answering = createAnswering(state, {
    onAnswerEnded: () =>
      void Promise.all([account.refreshQuota(), inbox.members.refreshSessions({ silent: true })]),
    onQuestionLeft() {
      const wasClosed = views.value === 0 && !state.currentConversationId.value
      return (conversationId) => {
        if (wasClosed && !readLastSession()?.id) writeLastSession(conversationId, 'api')
        // The chat was opened again before its conversation had a name.
        if (wasClosed && !state.currentConversationId.value && state.messages.value.length === 0)
          queues.queuePendingSessionId(conversationId)
        void inbox.members.refreshSessions({ silent: true })
      }
    },
    onAgentRenamed: account.renameAgent,
    reloadConversation: (): void =>
      void conversations.members.selectSession(state.currentConversationId.value),
    leaveDeletedConversation: (): void => conversations.leaveDeleted(),
  })
  const conversations = createConversations(state, answering, inbox, account)
  const insights = createInsights(state, account, conversations)
  const start = createBootstrap(state, {
    account,
    answering,
    insights,
    conversations: conversations.members,
    inbox: inbox.members,
  })

  /** Forgets the conversations. Settings, queues, read marks and the banner stay. */
  function reset(): void {
    state.generation.end()
    start.reset()
    inbox.reset()
    conversations.clear()
    account.initialization.value = account.quotaRaw.value = state.pendingInsight.value = null
    for (const id of Object.keys(state.sequenceByResponseId)) delete state.sequenceByResponseId[id]
  }

  /** Forgets everything: none of it is the next user's. */
  function $reset(): void {
    reset()
    banner.forget()
    reminders.forget()
    account.settings.value = { ...DEFAULT_SETTINGS }
    queues.consumePrompt()
    queues.consumePendingMemoRefs()
    queues.consumePendingSessionId()
  }

  /** A conversation view says that it is there, and by the answer that it has gone. The last one resets the store. */
  function attachView(): () => void {
    if (views.value++ === 0) draft.load()
    return () => {
      if (--views.value > 0) return
      inbox.members.setChatVisible(false)
      reset()
    }
  }

  watch(state.messageActionOwner, $reset, { flush: 'sync' })
  onScopeDispose(reset)

  const { epoch: _epoch, generation: _generation, showFailure: _showFailure, ...shared } = state
  return {
    ...shared,
    ...account,
    ...queues,
    ...draft.members,
    ...insights,
    ...createVotes(state),
    ...inbox.members,
    ...banner.members,
    ...reminders.members,
    ...conversations.members,
    ...start.members,
    sendMessage: answering.sendMessage,
    questionOf: answering.questionOf,
    askAgain: answering.askAgain,
    stopResponse: answering.stopResponse,
    AGENT_ERROR_INIT_REQUIRED,
    AGENT_ERROR_INIT_IN_PROGRESS,
    attachView,
    hasView: computed(() => views.value > 0),
    reset,
    $reset,
  }
})

export type AgentChatStore = ReturnType<typeof useAgentChatStore>
