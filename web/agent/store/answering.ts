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
import { createMessage } from '../messages/message'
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
import { createAgentStreamController, FINAL_SNAPSHOT, retryDelay } from '../protocol/streamController'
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
  onAgentRenamed(name: string): void
  reloadConversation(): void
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
  /** The user has stopped an answer that the service has not named yet. */
  let isCancelDeferred = false
  let recoveries = 0
  let recoveryTimer: TimerHandle

  const lastSequence = (id: string) => sequences[id] ?? 0

  /** Ends whatever was under way in the conversation. An answer goes on at the service. */
  function beginConversationOperation(): () => boolean {
    pendingTurn.takeBack({ mayHaveArrived: true })
    stopListening()
    recoveries = 0
    epoch.end()
    return epoch.note()
  }

  function stopListening(): void {
    controller.close()
    clock.clearTimeout(recoveryTimer)
    sending.value = isCancelDeferred = false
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
    neighbours.onAnswerEnded()
  }

  /** The service has not taken the turn, or cannot go on with its answer. */
  function giveUp(message: string, code: string): void {
    pendingTurn.takeBack()
    sending.value = isCancelDeferred = false
    // Loading the conversation again picks up the answer that is in the way. It clears the error, so it comes first.
    if (code === 'active_response_conflict' && currentConversationId.value) neighbours.reloadConversation()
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

  function onTransportError({ error, attempt }: { error: StreamFailure; attempt: number }): void {
    const code = errorCodeIn(error)
    // The controller tries again. When that has not helped, or the service said no, the answer may be over.
    if (controller.getActiveResponseId()) {
      if (attempt > 0 || code) void finishIfOver(controller.getActiveResponseId())
    } else if (sending.value) {
      const isFromService = code || error.code !== undefined
      giveUp(isFromService ? errorMessageIn(error) || code : '', isFromService ? code : 'network_error')
    }
  }

  /** Lets a frame take effect, and then a stop that has waited for it. */
  const onFrame =
    <Event>(apply: (event: Event) => void) =>
    (event: Event) => {
      apply(event)
      if (isCancelDeferred && activeResponseId.value) void stopResponse()
    }

  const controller = createAgentStreamController({
    getLastSequence: lastSequence,
    onSequence: ({ responseId, sequenceNumber }) => void (sequences[responseId] = sequenceNumber),
    onSnapshot: onFrame(({ type, response }) => {
      applyResponseSnapshot(response)
      if (type === FINAL_SNAPSHOT || isOver(response))
        finish(response.id ?? activeResponseId.value, isOver(response) ? response.status! : 'completed')
    }),
    onDelta: onFrame(({ responseId, conversationId, delta, reasoningDelta }) => {
      if (responseId) appendTextDelta(answerTo(responseId, conversationId), delta, reasoningDelta)
    }),
    onEvent: onFrame(({ type, frame }) => {
      const id = frame.response_id || activeResponseId.value
      const message = id ? answerTo(id, frame.conversation_id) : null
      if (message?.status === 'in_progress')
        applyStreamItemEvent(message, type, frame, { onAgentRenamed: neighbours.onAgentRenamed })
    }),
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
  })

  /** Goes on with an answer that the service is writing, behind what its message holds. */
  function resume(id: string): void {
    ensureAssistantMessage(messages.value, id)
    activeResponseId.value = id
    sending.value = true
    controller.resume(id, lastSequence(id))
  }

  function requestFor(
    text: string,
    clientMessageId: string,
    fileId: string | undefined,
  ): AgentResponseRequest {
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

  /** Answers true once the service has taken the turn. Otherwise the turn is gone from the conversation again. */
  async function sendMessage(given: string, options: SendOptions = {}): Promise<boolean> {
    const { file, fileName, imagePreviewUrl, quote, quoteBody } = options
    const text = given.trim()
    if ((!text && !file) || sending.value || state.loadingSession.value) return false
    state.clearError()
    const isCurrent = beginConversationOperation()
    // After an error in its stream, an answer may have been left unfinished.
    if (activeResponseId.value) markFinished(activeResponseId.value, 'failed')
    sending.value = true

    const fileId = file ? dataIn(await agentResponsesApi.uploadAgentFile(file, fileName)).file_id : undefined
    if (!isCurrent()) return false
    if (file && !fileId) {
      giveUp('', 'image_unreadable')
      return false
    }

    const clientMessageId = environment.random.uuid()
    const record = buildQuoteRecord(quote, quoteBody)
    const isTaken = pendingTurn.begin(
      createMessage({
        id: `user-${clientMessageId}`,
        role: 'user',
        text,
        clientMessageId,
        animateEntry: true,
        quoteRecord: record?.wireText === text ? record : null,
        ...(fileId && { fileId, fileName, imagePreviewUrl }),
      }),
    )
    controller.startCreate(requestFor(text, clientMessageId, fileId))
    return isTaken
  }

  async function stopResponse(): Promise<void> {
    const id = activeResponseId.value
    if (!id) return void (isCancelDeferred = sending.value)
    const isCurrent = epoch.note()
    stopListening()
    markFinished(id, 'canceled')
    const outcome = await agentResponsesApi.cancelResponse(id)
    if (isCurrent() && outcome.kind === 'done')
      applyResponseSnapshot({ ...outcome.data, status: 'canceled' }, true)
    neighbours.onAnswerEnded()
  }

  return { beginConversationOperation, resume, sendMessage, stopResponse }
}

export type Answering = ReturnType<typeof createAnswering>
