/**
 * What the agent says between its steps. Such a segment is known in three ways, which must agree: it is sealed
 * when a tool begins behind streamed text, then confirmed by the service in its own words, and later read from
 * the output of the stored response.
 */
import { isRecord, isText } from '@common/checks'
import type { AgentResponse, OutputItem } from '../protocol/records'
import type { AgentMessage, InterimState } from './message'

/**
 * Items of these types give no text, even if they carry some.
 */
const NOT_SPOKEN = ['function_call', 'function_call_output', 'reasoning']

/**
 * Only the whitespace behind the last visible character is looked at: "Hi" becomes "Hi\n\n", while
 * "Hi\n" stays as it is. Joined segments therefore never run into each other.
 */
const withBlankLine = (text: string) =>
  text.slice(text.trimEnd().length).includes('\n') ? text : `${text}\n\n`

/**
 * Cuts by length alone, so it is right only while text begins with interimText. Whoever changes
 * one must change the other.
 */
const streamedTail = ({ text, interimText }: AgentMessage) => text.slice(interimText.length)

function outputItemText(item: OutputItem | null): string {
  if (!item || item.role === 'user' || NOT_SPOKEN.includes(item.type ?? '')) return ''
  const { type, text = '', content } = item
  if (type === 'output_text' || type === 'text') return text ?? ''
  // Content that is plain text is taken whole. Failing that, an item without a type may still give
  // its text field, and one with a type gives nothing.
  if (!Array.isArray(content)) return isText(content) ? content : type ? '' : (text ?? '')
  return content
    .map((part) => (isRecord(part) ? part.text : part))
    .filter((words) => isText(words) && words.trim())
    .join('\n\n')
}

/**
 * Items without visible text drop out, but the index still counts them. For response "r1" an item
 * numbered 4 gets the id "msg_r1_4", the form that applyIntermediateTextDone writes too; an id
 * that already begins with "msg_" is kept.
 */
function outputTextItems({ id: responseId, output }: AgentResponse) {
  const prefix = `msg_${responseId}_`
  return (output ?? []).flatMap((item, index) => {
    const text = outputItemText(item).trim()
    if (!text) return []
    const given = item.id ?? ''
    const number = item.sequence_number ?? null
    const id = given.startsWith('msg_')
      ? given
      : responseId
        ? prefix + (number ?? index)
        : given || `msg_${index}`
    // The number may also stand in the id alone: "msg_r1_4" marks words between steps, "msg_r1_x"
    // does not.
    const isNumbered = given.startsWith(prefix) && /^\d+$/.test(given.slice(prefix.length))
    return { id, text, intermediate: number !== null || isNumbered }
  })
}

/**
 * Moves the streamed tail into a segment of its own. It must run before the new tool joins the
 * activities, because their count at that moment is the mark. The done count stays, so the service
 * can still confirm the segment.
 */
export function sealStreamingSegment(message: AgentMessage): void {
  if (!streamedTail(message).trim()) return
  // The break goes into the text before the tail is read, so that segment and text both hold it.
  // With interimText "A\n\n" and text "A\n\nB" the new segment is "B\n\n".
  message.text = withBlankLine(message.text)
  message.interimSegments.push(streamedTail(message))
  message.interimActivityMarks.push(message.activities.length)
  message.interimText = message.text
}

/**
 * Confirmations are taken in order: the done count is the place of the segment that this one
 * belongs to. Blank text confirms nothing and does not move the count.
 */
export function applyIntermediateTextDone(
  message: AgentMessage,
  doneText: string | undefined,
  { responseId, sequenceNumber }: { responseId?: string; sequenceNumber?: number } = {},
): void {
  if (!doneText?.trim()) return
  const { interimSegments: segments, interimSegmentIds: ids, interimDoneCount: place, activities } = message
  const sealed = withBlankLine(doneText)
  let tail = streamedTail(message)
  // A segment sealed earlier takes the service's words and keeps its mark. The tail behind it is
  // not touched.
  if (place < segments.length) segments[place] = sealed
  else {
    // Nothing was sealed here, so the words are put before the last tool, or behind all activities
    // when there is no tool.
    const lastTool = activities.findLastIndex(({ kind }) => kind === 'tool')
    segments.push(sealed)
    message.interimActivityMarks.push(lastTool < 0 ? activities.length : lastTool)
    // Words already streamed must not show twice. From the tail "Hi\n\nNow" and the done text
    // "Hi", "Now" remains. The form with the blank line is tried first, as the bare one would
    // leave the break behind. A tail that begins with neither is dropped.
    const said = [sealed, doneText].find((words) => tail.startsWith(words))
    tail = said && tail.slice(said.length).trim() ? tail.slice(said.length) : ''
  }
  // Filled up with empty ids, so that an id has the same index as its segment.
  while (ids.length <= place) ids.push('')
  if (responseId && sequenceNumber !== undefined) ids[place] = `msg_${responseId}_${sequenceNumber}`
  message.interimDoneCount = place + 1
  // Joined anew, because a replaced segment may differ in length from the streamed one.
  message.interimText = segments.join('')
  message.text = message.interimText + tail
}

/** Takes segments and text from a response's output. False when that holds nothing said between steps. */
export function restoreInterimSegments(message: AgentMessage, response: AgentResponse): boolean {
  const items = outputTextItems(response)
  // Returns before the first write, so the message keeps its streamed state.
  if (!items.some(({ intermediate }) => intermediate)) return false
  // A last item that is not intermediate is the answer; all items before it become segments. If
  // the last is intermediate too, there is no answer yet.
  const answer = items.at(-1)!.intermediate ? '' : items.pop()!.text
  message.interimSegments = items.map(({ text }) => withBlankLine(text))
  message.interimActivityMarks = items.map(() => 0)
  message.interimSegmentIds = items.map(({ id }) => id)
  message.interimDoneCount = items.length
  message.interimText = message.interimSegments.join('')
  message.text = message.interimText + answer
  message.outputRestored = true
  return true
}

/**
 * The arrays are copied because sealing and confirming change them in place.
 */
const copyInterimState = (state: InterimState): InterimState => ({
  interimSegments: [...state.interimSegments],
  interimText: state.interimText,
  interimActivityMarks: [...state.interimActivityMarks],
  interimDoneCount: state.interimDoneCount,
  interimSegmentIds: [...state.interimSegmentIds],
})

/**
 * Keyed by response, so turns without a response id are left out. Of two messages with the same id
 * the later one counts.
 */
export const snapshotInterimState = (messages: readonly AgentMessage[]): Map<string, InterimState> =>
  new Map(
    messages
      .filter(({ responseId, interimSegments }) => responseId && interimSegments.length > 0)
      .map((message) => [message.responseId, copyInterimState(message)]),
  )

/** Gives a conversation that was loaded again the streamed segments which its history does not hold. */
export const carryInterimState = (
  messages: AgentMessage[],
  kept: Map<string, InterimState>,
): AgentMessage[] =>
  messages.map((message) => {
    const state =
      message.role === 'assistant' && !message.interimSegments.length && kept.get(message.responseId)
    if (!state) return message
    // The segments are put in front only if the loaded text lacks them, which keeps the text
    // beginning with interimText.
    const { text } = message
    return {
      ...message,
      ...state,
      text: text.startsWith(state.interimText) ? text : state.interimText + text,
    }
  })

/** The blocks of text that a message shows now. The answer itself is shown only once it is over. */
export function getAgentMessageSegments(message: AgentMessage): string[] {
  if (message.role !== 'assistant') return message.text ? [message.text] : []
  const segments = message.interimSegments.map((segment) => segment.trim()).filter(Boolean)
  if (message.status === 'in_progress' || message.status === 'canceled') return segments
  let rest = message.text.trim()
  for (const segment of segments) {
    // Both sides are trimmed, so line breaks do not matter: "A\n\nB\n\nC" with the segments A and
    // B leaves "C". At the first segment that does not match, the remaining text counts as the
    // answer.
    if (!rest.startsWith(segment)) break
    rest = rest.slice(segment.length).trimStart()
  }
  return rest ? [...segments, rest] : segments
}
