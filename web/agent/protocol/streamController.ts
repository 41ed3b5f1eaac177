/**
 * Holds the one stream through which an answer arrives, and hands on each of its frames exactly once.
 *
 * idle -> streaming -> finished. A stream that ends in any other way than by its last event is broken, however
 * clean the end looks: streaming -> waiting -> streaming again, from the last frame that was applied, with
 * waits of 1, 2, 4 and then 8 seconds. Nothing of a stream that was closed or replaced reaches the owner.
 */
import { isNumber, isRecord, parseJson } from '@common/checks'
import { environment, type EventStream, type StreamFailure, type TimerHandle } from '@web/services'
import { errorCodeIn, STREAM_POSITION_UNAVAILABLE } from './agentErrors'
import { agentResponsesApi } from './agentResponsesApi'
import type { AgentResponse, AgentResponseRequest, AgentStreamFrame, ResponseStatus } from './records'

export interface StreamCallbacks {
  getLastSequence?(responseId: string): number
  onSequence?(event: { responseId: string; sequenceNumber: number }): void
  onSnapshot?(event: { type: string; response: AgentResponse; frame: AgentStreamFrame }): void
  onDelta?(event: { responseId: string; conversationId: string; delta: string; reasoningDelta: string }): void
  onEvent?(event: { type: string; frame: AgentStreamFrame }): void
  onTerminal?(event: { responseId: string; status: ResponseStatus; frame: AgentStreamFrame }): void
  onStreamError?(event: { code: string; frame: object }): void
  /** `attempt` counts how often this answer has been tried again so far. */
  onTransportError?(event: { error: StreamFailure; attempt: number }): void
}

export interface NamedResponse {
  responseId: string
  conversationId: string
}

export const FINAL_SNAPSHOT = 'response.final'
const SNAPSHOTS = ['response.created', 'response.snapshot', FINAL_SNAPSHOT]
const TERMINALS = ['response.completed', 'response.failed', 'response.canceled']
/** How often a question is repeated whose stream broke before it named the response. */
const MOST_REPEATS = 2

export const retryDelay = (attempt: number): number => Math.min(1000 * 2 ** attempt, 8000)

export const terminalStatusOf = (event: string): ResponseStatus | undefined =>
  TERMINALS.includes(event) ? (event.slice('response.'.length) as ResponseStatus) : undefined

export function createAgentStreamController(callbacks: StreamCallbacks) {
  const { clock } = environment
  let current: EventStream | null = null
  let activeResponseId = ''
  /** Asks the question of the current stream again. Its request id makes the service answer with the same response. */
  let repeatQuestion: (() => EventStream) | null = null
  let attempt = 0
  let timer: TimerHandle | null = null
  /** Set once the owner no longer listens. The stream goes on until it names the response. */
  let endDisowned: ((named: NamedResponse | null) => void) | null = null

  const lastSequence = (responseId: string) => callbacks.getLastSequence?.(responseId) ?? 0

  function close(): void {
    if (timer !== null) clock.clearTimeout(timer)
    timer = null
    current?.close()
    current = null
  }

  function attach(stream: EventStream): EventStream {
    close()
    current = stream
    stream.onmessage = ({ type, data }) => {
      const frame = parseJson(data)
      if (stream === current && isRecord(frame)) dispatch(type || 'message', frame)
    }
    stream.onerror = (failure) => stream === current && onBroken(failure, stream.readyState === 2)
    return stream
  }

  function reopenLater(open: () => EventStream): void {
    timer = clock.setTimeout(() => attach(open()), retryDelay(attempt++))
  }

  // The next try is planned before the owner hears of the failure: it may close or replace the stream then.
  function onBroken(error: StreamFailure, wasAccepted: boolean): void {
    close()
    const code = errorCodeIn(error)
    if (code === STREAM_POSITION_UNAVAILABLE) return callbacks.onStreamError?.({ code, frame: error })
    const report = { error, attempt }
    if (activeResponseId)
      reopenLater(() => agentResponsesApi.streamResponse(activeResponseId, lastSequence(activeResponseId)))
    else if (wasAccepted && repeatQuestion && attempt < MOST_REPEATS) return reopenLater(repeatQuestion)
    if (endDisowned) endDisowned(null)
    else callbacks.onTransportError?.(report)
  }

  function dispatch(type: string, frame: AgentStreamFrame): void {
    if (type === 'error' || frame.type === 'error') {
      repeatQuestion = null
      if (endDisowned) return endDisowned(null)
      return callbacks.onStreamError?.({ code: errorCodeIn(frame), frame })
    }
    const snapshot = SNAPSHOTS.includes(type) ? (frame.response ?? (frame as AgentResponse)) : null
    activeResponseId = snapshot?.id || activeResponseId || frame.response_id || ''
    const responseId = frame.response_id || activeResponseId
    if (endDisowned) {
      if (!responseId) return
      close()
      const conversationId = snapshot?.conversation?.id ?? frame.conversation_id ?? ''
      return endDisowned({ responseId, conversationId })
    }
    const sequenceNumber = frame.sequence_number
    if (responseId && isNumber(sequenceNumber)) {
      // The first frame may have the number 0, which also stands for "none yet".
      const last = lastSequence(responseId)
      if (last > 0 && sequenceNumber <= last) return
      callbacks.onSequence?.({ responseId, sequenceNumber })
    }

    const status = terminalStatusOf(type)
    if (status || type === FINAL_SNAPSHOT) close()
    if (snapshot) callbacks.onSnapshot?.({ type, response: snapshot, frame })
    else if (status) callbacks.onTerminal?.({ responseId, status: frame.status ?? status, frame })
    else if (type === 'response.output_text.delta')
      callbacks.onDelta?.({
        responseId,
        conversationId: frame.conversation_id ?? '',
        delta: frame.delta ?? '',
        reasoningDelta: frame.reasoning_delta ?? '',
      })
    else callbacks.onEvent?.({ type, frame })
  }

  return {
    startCreate(body: AgentResponseRequest, { headers }: { headers?: Record<string, string> } = {}) {
      attempt = 0
      activeResponseId = ''
      repeatQuestion = () => agentResponsesApi.createResponseStream(body, headers)
      return attach(repeatQuestion())
    },
    resume(responseId: string, startingAfter = 0) {
      if (!responseId) return null
      attempt = 0
      activeResponseId = responseId
      return attach(agentResponsesApi.streamResponse(responseId, startingAfter))
    },
    /**
     * For a question whose response has no name yet: the owner hears nothing more of it. Answers with the name once it
     * has one, and with null when the service has not taken it.
     */
    disown: () =>
      new Promise<NamedResponse | null>((resolve) => {
        endDisowned = resolve
        if (!current && timer === null) resolve(null)
      }),
    /** Ends the stream and every further try. The service goes on with the answer. */
    close,
    getActiveResponseId: () => activeResponseId,
    isStreaming: () => current !== null && current.readyState !== 2,
  }
}
