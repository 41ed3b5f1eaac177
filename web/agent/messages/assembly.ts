/**
 * Builds the messages of a conversation, from the frames of a stream or from its history. Messages are changed
 * in place, so that a view draws again only what a frame touched.
 */
import { isRecord } from '@common/checks'
import { agentNameFromToolOutput, isHiddenInput } from '../protocol/agentOnboarding'
import { parsed, recordOf, textOf, trimmed } from '../protocol/loose'
import type { AgentResponse, AgentStreamFrame, InputFile, ResponseStatus } from '../protocol/records'
import { terminalStatusOf } from '../protocol/streamController'
import { findQuoteRecord, storeQuoteRecord } from '../store/agentChatLocalState'
import {
  closeReasoningBeforeTool,
  completeReasoningActivity,
  ensureReasoningActivity,
  finishActivities,
  toolResultCount,
  upsertToolActivity,
} from './activities'
import { type AgentMessage, createMessage } from './message'
import { applyIntermediateTextDone, restoreInterimSegments, sealStreamingSegment } from './segments'

export const findAssistantMessage = (
  messages: readonly AgentMessage[],
  id: string,
): AgentMessage | undefined =>
  messages.findLast(({ role, responseId }) => role === 'assistant' && responseId === id)

export const createAnswer = (responseId: string): AgentMessage =>
  createMessage({ id: `assistant-${responseId}`, role: 'assistant', status: 'in_progress', responseId })

/**
 * Frames of one response all end up in the same message, whichever comes first. Only a message
 * made here is marked to animate; those rebuilt from history are not.
 */
export function ensureAssistantMessage(messages: AgentMessage[], responseId: string): AgentMessage {
  const known = findAssistantMessage(messages, responseId)
  if (known) return known
  messages.push({ ...createAnswer(responseId), animateEntry: true })
  // Read from the list, which hands it out observed.
  return messages.at(-1)!
}

export function appendTextDelta(message: AgentMessage, delta: string, reasoningDelta = ''): void {
  // Pieces can still arrive after the user has stopped the answer, and must neither lengthen it
  // nor set it running again.
  if (message.status === 'canceled') return
  if (reasoningDelta) ensureReasoningActivity(message)
  if (delta) {
    // The first words end the thinking. A frame with both kinds of text opens a step and closes it
    // at once.
    completeReasoningActivity(message)
    message.text += delta
  }
  message.status = 'in_progress'
}

export function finishMessage(message: AgentMessage, status: ResponseStatus = 'completed'): void {
  message.status = status
  // The steps have to end with the message, or a tool that never reported back would look busy for
  // good.
  finishActivities(message, status)
}

/** With `preserveExistingText` a shorter text never replaces a longer one. */
export function mergeSnapshotIntoMessage(
  message: AgentMessage,
  response: AgentResponse,
  preserveExistingText = false,
): void {
  const { status, output_text: text } = response
  // Segments carried by the response itself come first. The plain text is used only if there were
  // none to restore.
  if (restoreInterimSegments(message, response)) completeReasoningActivity(message)
  else if (text) {
    // The service's text may be the answer alone, without the segments that were streamed before it.
    const whole = text.startsWith(message.interimSegments[0]?.trim() ?? '')
      ? text
      : message.interimText + text
    // Lengths are compared after the segments are put in front. With the flag set, a whole of 5
    // characters leaves 9 streamed ones alone, while one of equal length replaces them.
    if (!preserveExistingText || whole.length >= message.text.length) message.text = whole
    completeReasoningActivity(message)
  }
  // A snapshot without a status changes neither the message's status nor its steps.
  if (status === 'in_progress') message.status = status
  else if (status) finishMessage(message, status)
}

interface ItemOptions {
  /** The frame is from the history: its texts are in the message already. */
  replay?: boolean
  /**
   * Called with the new name when a tool's output shows that the agent was renamed.
   */
  onAgentRenamed?: (name: string) => void
}

/** Folds a frame that is no piece of text into an answer. */
export function applyStreamItemEvent(
  message: AgentMessage,
  event: string,
  frame: AgentStreamFrame,
  { replay = false, onAgentRenamed }: ItemOptions = {},
): void {
  if (frame.reasoning_delta) return ensureReasoningActivity(message)
  const item = frame.item ?? {}
  // The facts about a tool may be in the item or in the raw frame. The item is asked first and the
  // raw fields fill the gaps, so an item without an id takes raw.tool_call_id.
  const raw = recordOf(parsed(frame.raw))
  const id = textOf(item.id || raw.tool_call_id || raw.id)
  const name = textOf(item.name || raw.tool_name || raw.name)
  // Arguments that are no object after parsing become undefined, which makes upsertToolActivity
  // keep those it has.
  const args = [parsed(item.arguments ?? raw.arguments)].find(isRecord)
  // No arguments are passed on, so the step keeps the ones from the call. If the call was never
  // seen, this adds a step that is already completed.
  const finishTool = (output: unknown) =>
    upsertToolActivity(message, { id, name, status: 'completed', resultCount: toolResultCount(output) })

  switch (event) {
    case 'response.output_item.added':
      if (item.type !== 'function_call') return
      closeReasoningBeforeTool(message)
      // The words before a tool call form a segment of their own. In a replay the text is
      // complete, and sealing it here would cut it at the wrong place.
      if (!replay) sealStreamingSegment(message)
      return upsertToolActivity(message, { id, name, status: 'in_progress', args })
    case 'response.output_item.done': {
      // This says that the call has been written out in full, not that the tool has run. The step
      // stays open until its output comes.
      if (item.type === 'function_call')
        return upsertToolActivity(message, { id, name, status: 'in_progress', args })
      if (item.type !== 'function_call_output') return
      finishTool(item.output)
      // An output may come without the tool's name, so it is looked up in the step that the call
      // left under the same id.
      const tool = name || message.activities.find((activity) => activity.id === id)?.name
      const newName = agentNameFromToolOutput(tool ?? '', item.output, replay)
      return newName ? onAgentRenamed?.(newName) : undefined
    }
    case 'response.tool_result':
      // Only a missing value passes on to the next place; an empty output counts as the output.
      return finishTool(item.output ?? raw.output ?? raw.result)
    case 'response.intermediate_text.done': {
      const origin = {
        responseId: frame.response_id || message.responseId,
        sequenceNumber: frame.sequence_number,
      }
      return replay ? undefined : applyIntermediateTextDone(message, frame.text, origin)
    }
    case 'response.output_text.done':
      return completeReasoningActivity(message)
    default:
      // An event that ends the response closes the open steps. The message's own status is not
      // touched here, and other events change nothing.
      if (terminalStatusOf(event)) finishActivities(message, terminalStatusOf(event))
  }
}

/**
 * A file without a type counts as a picture, and one without an address is left out because it
 * could not be shown.
 */
const inputImageFiles = (files?: InputFile[] | null) =>
  (files ?? [])
    .filter(({ type, content_url }) => (!type || type === 'input_image') && trimmed(content_url))
    .map(({ file_id, content_url }) => ({ fileId: textOf(file_id), contentUrl: trimmed(content_url) }))

export const isScheduled = (response: AgentResponse): boolean => response.metadata?.channel === 'cron'

function rebuildTurn(response: AgentResponse, owner: string, conversationId: string): AgentMessage | null {
  const files = inputImageFiles(response.input_files)
  const text = response.input_text ?? ''
  // Scheduled and hidden turns were not typed by the user, so only their answers appear. A turn
  // without text or pictures has nothing to show.
  if (isScheduled(response) || isHiddenInput(response) || (!text && files.length === 0)) return null
  const turn = createMessage({
    id: `user-${response.id || crypto.randomUUID()}`,
    role: 'user',
    text,
    files,
    responseId: response.id ?? '',
    clientMessageId: response.metadata?.client_message_id ?? '',
  })
  // Looked up after the turn is built, because the search works on the finished message with its
  // ids.
  turn.quoteRecord = findQuoteRecord(owner, turn)
  // The page may have closed before the turn's response and conversation were known.
  if (turn.quoteRecord) storeQuoteRecord(owner, turn, turn.quoteRecord, conversationId)
  return turn
}

function rebuildAnswer(response: AgentResponse): AgentMessage | null {
  const answer = createAnswer(response.id || crypto.randomUUID())
  // The invented id serves the message's key only. The response id goes back to empty, so that no
  // frame or later lookup matches an id the service never gave.
  answer.responseId = response.id ?? ''
  answer.status = response.status ?? 'completed'
  if (!restoreInterimSegments(answer, response)) answer.text = response.output_text ?? ''
  // An answer without text is dropped if it completed, but kept if it failed, was stopped or is
  // still running, since its status is worth showing.
  return answer.text || answer.status !== 'completed' ? answer : null
}

export function rebuildSessionMessages(
  responses: readonly AgentResponse[],
  events: readonly AgentStreamFrame[],
  owner: string,
  conversationId: string,
): AgentMessage[] {
  // Each response gives its question and then its answer, in the order received. Tool steps are
  // not part of these, so the stored frames are folded in afterwards.
  const messages = responses
    .flatMap((response) => [rebuildTurn(response, owner, conversationId), rebuildAnswer(response)])
    .filter((message) => message !== null)
  // Frames know only their response, so answers are found by that id. Frames of an answer that was
  // dropped find nothing and are passed over.
  const answers = new Map(
    messages.filter(({ role }) => role === 'assistant').map((answer) => [answer.responseId, answer]),
  )
  // Sorted as a copy, since sorting changes the list in place. A tool's output must come after its
  // call to find the name; frames without a number count as 0 and go first.
  for (const event of [...events].sort((a, b) => (a.sequence_number ?? 0) - (b.sequence_number ?? 0))) {
    const answer = event.response_id && answers.get(event.response_id)
    if (answer) applyStreamItemEvent(answer, event.type ?? '', event, { replay: true })
  }
  // The history may lack the frame that ended a step. Answers still running keep their open steps,
  // so that the stream can go on with them.
  for (const answer of answers.values())
    if (answer.status !== 'in_progress') finishActivities(answer, answer.status)
  return messages
}

export function mergeOlderMessages(
  current: readonly AgentMessage[],
  older: readonly AgentMessage[],
): AgentMessage[] {
  // A question and its answer share a response id, so an overlapping turn is left out as a pair:
  // r1 and r2 before r2 and r3 give r1, r2, r3. Older messages without an id cannot be compared
  // and are kept.
  const shown = new Set(current.map(({ responseId }) => responseId))
  return [...older.filter(({ responseId }) => !responseId || !shown.has(responseId)), ...current]
}

export function dropFirstUserMessage(messages: readonly AgentMessage[]): AgentMessage[] {
  const first = messages.find(({ role }) => role === 'user')
  // Compared by identity, so an equal text further down stays. Without a user message, first is
  // undefined and the copy holds everything.
  return messages.filter((message) => message !== first)
}
