/**
 * Asking the agent and receiving its answer.
 *
 * idle -> sending -> (the service names the response) streaming -> idle. However an answer ends, it ends in
 * `finish` or `giveUp`, and the composer is free again. Always true: `sequenceByResponseId` names the last frame
 * that a message holds, so a stream that goes on from there neither doubles nor loses a word.
 */
import { environment, type StreamFailure, type TimerHandle } from '@web/services'
import {
  appendTextDelta,
  applyStreamItemEvent,
  ensureAssistantMessage,
  findAssistantMessage,
  finishMessage,
  mergeSnapshotIntoMessage,
} from '../messages/assembly'
import { type AgentMessage, createMessage } from '../messages/message'
import {
  agentErrorCode,
  errorCodeIn,
  errorMessageIn,
  messageOf,
  STREAM_POSITION_UNAVAILABLE,
} from '../protocol/agentErrors'
import { agentResponsesApi } from '../protocol/agentResponsesApi'
import { dataIn } from '../protocol/loose'
import type { AgentResponse, AgentResponseRequest, InputPart, ResponseStatus } from '../protocol/records'
import {
  createAgentStreamController,
  FINAL_SNAPSHOT,
  retryDelay,
  type StreamCallbacks,
} from '../protocol/streamController'
import { canonicalInsightId } from './agentInsightFollowup'
import type { ChatState } from './chatState'
import { writeLastSession } from './lastSession'
import { createPendingTurn } from './pendingTurn'
import { type AgentQuote, buildQuoteRecord } from './quotes'

export interface SendOptions {
  file?: Blob | null
  fileName?: string
  /** Where the sent message shows the picture from. */
  imagePreviewUrl?: string
  quote?: AgentQuote | null
  /** The text without its quote. */
  quoteBody?: string
}

interface Neighbours {
  onAnswerEnded(): void
  /** A question is still on its way while its conversation is left. Answers what to do once the service has taken it. */
  onQuestionLeft(): (conversationId: string) => void
  onAgentRenamed(name: string): void
  reloadConversation(): void
  leaveDeletedConversation(): void
}

/** Statuses that say that the response is not to be had, now or later. */
const GONE = [400, 403, 404, 410]

const isOver = ({ status }: AgentResponse) => !!status && status !== 'in_progress'

export function createAnswering(state: ChatState, neighbours: Neighbours) {
  const {
    epoch,
    messages,
    currentConversationId,
    activeResponseId,
    sequenceByResponseId: sequences,
    sending,
  } = state
  const { clock } = environment
  const pendingTurn = createPendingTurn(state)
  /** The end of an answer that the user has stopped. Until then the service may refuse the next question. */
  let cancelling: Promise<unknown> | null = null
  let recoveries = 0
  let recoveryTimer: TimerHandle

  const lastSequence = (id: string) => sequences[id] ?? 0

  /** A question that is on its way arrives all the same, and is its writer's again only if the service refuses it. */
  function leaveQuestion(): void {
    const settle = pendingTurn.leave()
    if (!settle) return
    const onTaken = neighbours.onQuestionLeft()
    void disown().then((named) => {
      settle(named !== null)
      if (named) onTaken(named.conversationId)
    })
  }

  function disown() {
    const former = controller
    controller = createAgentStreamController(callbacks)
    return former.disown()
  }

  /** Ends whatever was under way in the conversation. An answer goes on at the service. */
  function beginConversationOperation(): () => boolean {
    leaveQuestion()
    stopListening()
    recoveries = 0
    epoch.end()
    return epoch.note()
  }

  function stopListening(): void {
    controller.close()
    clock.clearTimeout(recoveryTimer)
    sending.value = false
  }

  function adoptConversation(id: string | undefined): void {
    if (!id || currentConversationId.value) return
    currentConversationId.value = id
    writeLastSession(id, 'api')
    const insight = state.pendingInsight.value
    if (insight && !insight.conversation_id) state.pendingInsight.value = { ...insight, conversation_id: id }
    for (const message of messages.value) pendingTurn.storeQuote(message)
  }

  /** The message of a response that a frame has named. */
  function answerTo(responseId: string, conversationId?: string, clientMessageId?: string) {
    adoptConversation(conversationId)
    pendingTurn.accept(responseId, clientMessageId)
    const message = ensureAssistantMessage(messages.value, responseId)
    if (message.status === 'in_progress') activeResponseId.value = responseId
    return message
  }

  function applyResponseSnapshot(response: AgentResponse, preserveExistingText = false): void {
    const { id, conversation, metadata, sequence_number = 0 } = response
    const isElsewhere =
      conversation?.id && currentConversationId.value && conversation.id !== currentConversationId.value
    if (!id || isElsewhere) return
    const message = answerTo(id, conversation?.id, metadata?.client_message_id)
    sequences[id] = Math.max(lastSequence(id), sequence_number)
    mergeSnapshotIntoMessage(message, response, preserveExistingText)
    if (isOver(response)) markFinished(id, message.status)
  }

  function markFinished(id: string, status: ResponseStatus): void {
    const message = findAssistantMessage(messages.value, id)
    if (message) finishMessage(message, status)
    if (activeResponseId.value === id) activeResponseId.value = ''
    state.lastResponseId.value = id || state.lastResponseId.value
  }

  function finish(id: string, status: ResponseStatus): void {
    stopListening()
    markFinished(id, status)
    // It was about this answer.
    if (state.errorCode.value === 'active_response_conflict') state.clearError()
    neighbours.onAnswerEnded()
  }

  /** The service has not taken the turn, or cannot go on with its answer. */
  function giveUp(message: string, code: string): void {
    pendingTurn.takeBack()
    sending.value = false
    // Both clear the error, so they come first. Loading the conversation again picks up the answer that is in the way.
    if (code === 'active_response_conflict' && currentConversationId.value) neighbours.reloadConversation()
    if (code === 'not_found' && currentConversationId.value) neighbours.leaveDeletedConversation()
    state.setError(message, code)
  }

  /** The stored response has the last word, unless it is shorter than what was streamed. */
  async function refreshResponse(id: string): Promise<void> {
    const isCurrent = epoch.note()
    const outcome = await agentResponsesApi.getResponse(id)
    if (isCurrent() && outcome.kind === 'done' && isOver(outcome.data))
      applyResponseSnapshot(outcome.data, true)
  }

  /** Asks how an answer stands whose stream is not to be had. Hands it back while it is still being written. */
  async function finishIfOver(id: string): Promise<AgentResponse | null> {
    const isCurrent = epoch.note()
    const outcome = await agentResponsesApi.getResponse(id)
    if (!isCurrent() || activeResponseId.value !== id) return null
    if (outcome.kind === 'done') {
      if (!isOver(outcome.data)) return outcome.data
      applyResponseSnapshot(outcome.data)
      finish(id, outcome.data.status!)
    } else if (outcome.kind === 'refused' || GONE.includes(outcome.status ?? 0)) {
      finish(id, 'failed')
      state.setError(messageOf(outcome), agentErrorCode(outcome))
    }
    return null
  }

  /** The service has forgotten the frames that are missing here. Without a newer position it is asked at intervals. */
  function recoverStreamPosition(id: string): void {
    const isCurrent = epoch.note()
    const recover = async () => {
      const running = await finishIfOver(id)
      if (!isCurrent() || activeResponseId.value !== id) return
      if (!running || (running.sequence_number ?? 0) <= lastSequence(id)) return recoverStreamPosition(id)
      applyResponseSnapshot(running)
      resume(id)
    }
    controller.close()
    recoveryTimer = clock.setTimeout(recover, recoveries++ ? retryDelay(recoveries - 2) : 0)
  }

  async function askOnceCancelled(cancelled: Promise<unknown>): Promise<void> {
    const isCurrent = epoch.note()
    cancelling = null
    await cancelled
    const turn = pendingTurn.current()
    if (turn && isCurrent()) controller.startCreate(requestFor(turn))
  }

  function onTransportError({ error, attempt }: { error: StreamFailure; attempt: number }): void {
    const code = errorCodeIn(error)
    // The controller tries again. When that has not helped, or the service said no, the answer may be over.
    if (controller.getActiveResponseId()) {
      if (attempt > 0 || code) void finishIfOver(controller.getActiveResponseId())
    } else if (code === 'active_response_conflict' && cancelling) {
      void askOnceCancelled(cancelling)
    } else if (sending.value) {
      const isFromService = code || error.code !== undefined
      giveUp(isFromService ? errorMessageIn(error) || code : '', isFromService ? code : 'network_error')
    }
  }

  const callbacks: StreamCallbacks = {
    getLastSequence: lastSequence,
    onSequence: ({ responseId, sequenceNumber }) => void (sequences[responseId] = sequenceNumber),
    onSnapshot({ type, response }) {
      applyResponseSnapshot(response)
      if (type === FINAL_SNAPSHOT || isOver(response))
        finish(response.id ?? activeResponseId.value, isOver(response) ? response.status! : 'completed')
    },
    onDelta({ responseId, conversationId, delta, reasoningDelta }) {
      if (responseId) appendTextDelta(answerTo(responseId, conversationId), delta, reasoningDelta)
    },
    onEvent({ type, frame }) {
      const id = frame.response_id || activeResponseId.value
      const message = id ? answerTo(id, frame.conversation_id) : null
      if (message?.status === 'in_progress')
        applyStreamItemEvent(message, type, frame, { onAgentRenamed: neighbours.onAgentRenamed })
    },
    onTerminal({ responseId: id, status, frame }) {
      if (!id) return giveUp('', 'network_error')
      const isWhole = status === 'completed'
      answerTo(id, frame.response?.conversation?.id ?? frame.conversation_id)
      if (frame.response) applyResponseSnapshot({ ...frame.response, id, status }, !isWhole)
      else if (isWhole && frame.text) applyResponseSnapshot({ id, status, output_text: frame.text }, true)
      finish(id, status)
      void refreshResponse(id)
    },
    onStreamError({ code, frame }) {
      if (code === STREAM_POSITION_UNAVAILABLE && activeResponseId.value)
        recoverStreamPosition(activeResponseId.value)
      else giveUp(errorMessageIn(frame) || code || 'stream error', code)
    },
    onTransportError,
  }
  let controller = createAgentStreamController(callbacks)

  /** Goes on with an answer that the service is writing, behind what its message holds. */
  function resume(id: string): void {
    ensureAssistantMessage(messages.value, id)
    activeResponseId.value = id
    sending.value = true
    controller.resume(id, lastSequence(id))
  }

  function requestFor({ text, clientMessageId = '', fileId }: AgentMessage): AgentResponseRequest {
    const words: InputPart[] = text ? [{ type: 'input_text', text }] : []
    const id = currentConversationId.value
    return {
      input: fileId
        ? [{ role: 'user', content: [...words, { type: 'input_image', file_id: fileId }] }]
        : text,
      metadata: { client_message_id: clientMessageId, profile: 'default' },
      conversation: id ? { id } : undefined,
      insight_id: (!id && canonicalInsightId(state.pendingInsight.value?.insight_id)) || undefined,
    }
  }

  async function deliver(turn: AgentMessage, file?: Blob | null): Promise<void> {
    const isCurrent = epoch.note()
    if (file) turn.fileId = dataIn(await agentResponsesApi.uploadAgentFile(file, turn.fileName)).file_id
    if (!isCurrent()) return
    if (file && !turn.fileId) giveUp('', 'image_unreadable')
    else controller.startCreate(requestFor(turn))
  }

  /** Answers true once the service has taken the turn. Otherwise the turn is gone from the conversation again. */
  async function ask(fields: Partial<AgentMessage>, file?: Blob | null): Promise<boolean> {
    if ((!fields.text && !fields.fileId && !file) || sending.value || state.loadingSession.value) return false
    state.clearError()
    beginConversationOperation()
    // After an error in its stream, an answer may have been left unfinished.
    if (activeResponseId.value) markFinished(activeResponseId.value, 'failed')
    sending.value = true
    const clientMessageId = environment.random.uuid()
    const turn = createMessage({
      ...fields,
      id: `user-${clientMessageId}`,
      role: 'user',
      clientMessageId,
      animateEntry: true,
    })
    const isTaken = pendingTurn.begin(turn)
    void deliver(turn, file)
    return isTaken
  }

  function sendMessage(given: string, options: SendOptions = {}): Promise<boolean> {
    const { file, fileName, imagePreviewUrl, quote, quoteBody } = options
    const text = given.trim()
    const record = buildQuoteRecord(quote, quoteBody)
    const quoteRecord = record?.wireText === text ? record : null
    return ask({ text, quoteRecord, ...(file && { fileName, imagePreviewUrl }) }, file)
  }

  /** The question that an answer belongs to. What a scheduled task has begun has none. */
  function questionOf(answer: AgentMessage): AgentMessage | undefined {
    const before = messages.value[messages.value.findIndex(({ id }) => id === answer.id) - 1]
    return before?.role === 'user' ? before : undefined
  }

  /** Asks the question of a failed answer once more, as a turn of its own. */
  async function askAgain(answer: AgentMessage): Promise<boolean> {
    const question = questionOf(answer)
    if (!question) return false
    const { text, quoteRecord, files, fileId = files?.[0]?.fileId, fileName, imagePreviewUrl } = question
    return ask({ text, quoteRecord, files, fileId, fileName, imagePreviewUrl })
  }

  async function stopResponse(): Promise<void> {
    const id = activeResponseId.value
    if (!id) {
      // The service has not taken the turn, so it is the user's again. Should it still begin an answer, that is cancelled.
      if (!sending.value) return
      cancelling = disown().then((named) => named && agentResponsesApi.cancelResponse(named.responseId))
      pendingTurn.takeBack({ mayHaveArrived: true })
      return void beginConversationOperation()
    }
    const isCurrent = epoch.note()
    stopListening()
    markFinished(id, 'canceled')
    const request = agentResponsesApi.cancelResponse(id)
    cancelling = request
    const outcome = await request
    if (isCurrent() && outcome.kind === 'done')
      applyResponseSnapshot({ ...outcome.data, status: 'canceled' }, true)
    neighbours.onAnswerEnded()
  }

  return { beginConversationOperation, resume, sendMessage, questionOf, askAgain, stopResponse }
}

export type Answering = ReturnType<typeof createAnswering>
