/** Which conversation is on screen: opening one, loading its older turns, beginning a new one, deleting one. */
import { ref } from 'vue'
import {
  createAnswer,
  dropFirstUserMessage,
  findAssistantMessage,
  isScheduled,
  mergeOlderMessages,
  rebuildSessionMessages,
} from '../messages/assembly'
import { carryInterimState, snapshotInterimState } from '../messages/segments'
import { AGENT_ERROR_INIT_REQUIRED, agentErrorCode } from '../protocol/agentErrors'
import { agentResponsesApi } from '../protocol/agentResponsesApi'
import { dataIn, trimmed } from '../protocol/loose'
import type { AgentSessionDetail } from '../protocol/records'
import type { Account } from './account'
import { removeConversationRecords } from './agentChatLocalState'
import type { InsightContext } from './agentInsightFollowup'
import type { Answering } from './answering'
import type { ChatState } from './chatState'
import type { Inbox } from './inbox'
import { readLastSession, writeLastSession } from './lastSession'

const PAGE_SIZE = 20

const cursorIn = ({ pagination }: AgentSessionDetail) =>
  pagination?.has_more_before === true ? trimmed(pagination.before_cursor) : ''

export function createConversations(state: ChatState, answering: Answering, inbox: Inbox, account: Account) {
  const {
    epoch,
    generation,
    messages,
    currentConversationId,
    sessionDetail,
    loadingSession,
    pendingInsight,
  } = state
  const hasMoreBefore = ref(false)
  const loadingOlder = ref(false)
  let beforeCursor = ''
  /** The service marks the turns that a scheduled task wrote. */
  let hasScheduledMarks = false
  /** Ends when another conversation comes on screen; the epoch also ends with every turn. */
  let shown = {}
  let settleLoading: ((isThere: boolean) => void) | undefined

  function endLoading(isThere: boolean): void {
    loadingSession.value = false
    settleLoading?.(isThere)
    settleLoading = undefined
  }

  /** Answers whether the conversation that is being loaded is there now. The user may have left it meanwhile. */
  const whenLoaded = async (): Promise<boolean> =>
    !loadingSession.value || new Promise((settle) => (settleLoading = settle))

  function setCursor(cursor: string): void {
    beforeCursor = cursor
    hasMoreBefore.value = cursor !== ''
  }

  /** Leaves the conversation on screen. Answers whether nothing else has begun since. */
  function clear(nextId = ''): () => boolean {
    const isCurrent = answering.beginConversationOperation()
    state.clearError()
    shown = {}
    messages.value = []
    sessionDetail.value = null
    state.activeResponseId.value = state.lastResponseId.value = ''
    loadingOlder.value = hasScheduledMarks = false
    endLoading(false)
    setCursor('')
    currentConversationId.value = nextId
    return isCurrent
  }

  function rebuildPage({ responses, messages: events }: AgentSessionDetail, channel: string | undefined) {
    hasScheduledMarks ||= (responses ?? []).some(isScheduled)
    const page = rebuildSessionMessages(
      responses ?? [],
      events ?? [],
      state.messageActionOwner.value,
      currentConversationId.value,
    )
    // Without marks, the first turn of a reminder is known as the task's own prompt by its place alone.
    return channel === 'cron' && !hasScheduledMarks && !hasMoreBefore.value
      ? dropFirstUserMessage(page)
      : page
  }

  /** Goes on behind the frame that the loaded text ends with. Where that is not known, the answer comes anew. */
  function resumeLoaded(id: string, { responses }: AgentSessionDetail): void {
    const position = responses?.find((response) => response.id === id)?.sequence_number ?? 0
    const message = findAssistantMessage(messages.value, id)
    if (message && message.status !== 'in_progress') return
    if (message && !position) Object.assign(message, createAnswer(id))
    state.sequenceByResponseId[id] = position
    answering.resume(id)
  }

  async function selectSession(id: string, { channel: givenChannel = '' } = {}): Promise<void> {
    const streamed = snapshotInterimState(id === currentConversationId.value ? messages.value : [])
    if (id && pendingInsight.value?.conversation_id !== id) pendingInsight.value = null
    const isCurrent = clear(id)
    if (!id) return
    loadingSession.value = true
    const outcome = await agentResponsesApi.getSession(id, { limit: PAGE_SIZE })
    if (!isCurrent()) return
    endLoading(outcome.kind === 'done' && !Array.isArray(dataIn(outcome).sessions))
    if (outcome.kind === 'failed') return state.setError(outcome.message, 'session_load_failed')
    if (outcome.kind === 'refused') {
      if (agentErrorCode(outcome) === AGENT_ERROR_INIT_REQUIRED) void account.refreshAccess()
      if (agentErrorCode(outcome) === 'not_found') leaveDeleted()
      return state.showFailure(outcome)
    }
    const detail = dataIn(outcome)
    if (Array.isArray(detail.sessions)) {
      leaveDeleted()
      return state.setError(outcome.message || 'session not found', 'not_found')
    }

    const channel = detail.channel || givenChannel
    sessionDetail.value = detail
    writeLastSession(id, channel)
    setCursor(cursorIn(detail))
    messages.value = carryInterimState(rebuildPage(detail, channel), streamed)
    if (detail.active_response_id) resumeLoaded(detail.active_response_id, detail)
    state.lastResponseId.value = detail.last_response_id ?? ''
  }

  /** For an id from outside, which may be either of the two that a conversation has. */
  async function openSessionByQueryId(given: string): Promise<void> {
    const id = trimmed(given)
    if (!id) return
    const isCurrent = epoch.note()
    loadingSession.value = true
    if (!inbox.findSession(id)) await inbox.members.refreshSessions({ silent: true })
    const session = inbox.findSession(id)
    if (isCurrent()) await selectSession(session?.conversation_id || id, { channel: session?.channel })
  }

  /** Answers whether a page came. */
  async function loadOlderMessages(): Promise<boolean> {
    if (!hasMoreBefore.value || loadingOlder.value) return false
    const [asked, before] = [shown, beforeCursor]
    loadingOlder.value = true
    const outcome = await agentResponsesApi.getSession(currentConversationId.value, {
      limit: PAGE_SIZE,
      before,
    })
    if (asked !== shown) return false
    loadingOlder.value = false
    if (outcome.kind !== 'done') return false
    const page = dataIn(outcome)
    setCursor(cursorIn(page) === before ? '' : cursorIn(page))
    if (Array.isArray(page.sessions)) return false
    messages.value = mergeOlderMessages(
      messages.value,
      rebuildPage(page, page.channel || sessionDetail.value?.channel),
    )
    return true
  }

  function setPendingInsight(context: InsightContext | null): void {
    clear()
    pendingInsight.value = context
    if (!context?.conversation_id) writeLastSession('', '')
  }

  const startNewConversation = () => setPendingInsight(null)

  /** It was deleted elsewhere. The next message begins a new one, about the same insight if there was any. */
  function leaveDeleted(): void {
    const insight = pendingInsight.value
    setPendingInsight(insight && { ...insight, conversation_id: '' })
  }

  async function deleteSession(id: string): Promise<void> {
    if (!id) return
    const owner = state.messageActionOwner.value
    const isCurrent = generation.note()
    const running = inbox.findSession(id)?.active_response_id
    if (running) await agentResponsesApi.cancelResponse(running)
    if (!isCurrent()) return
    const outcome = await agentResponsesApi.deleteSession(id)
    if (outcome.kind === 'done') removeConversationRecords(owner, id)
    if (!isCurrent()) return
    if (outcome.kind !== 'done') return state.showFailure(outcome)
    if (id === currentConversationId.value) startNewConversation()
    await inbox.members.refreshSessions()
  }

  return {
    clear,
    leaveDeleted,
    setPendingInsight,
    members: {
      hasMoreBefore,
      loadingOlder,
      whenLoaded,
      selectSession,
      openSessionByQueryId,
      loadOlderMessages,
      startNewConversation,
      deleteSession,
      readLastSession,
    },
  }
}

export type Conversations = ReturnType<typeof createConversations>
