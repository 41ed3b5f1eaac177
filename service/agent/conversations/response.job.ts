/**
 * Tells an answer frame by frame. The rules have worked it out whole before, in the write that took the question: so
 * a reminder is made once, and after a restart the same frames follow those that were told.
 */
import agentTexts from '@common/texts/serviceAgent'
import type { Language } from '@common/texts/define'
import { framesOf, INTERRUPTED, type Job, type JobKind, type RunningJob } from '../../jobs/jobs'
import { inPieces, pause, type AiScript } from '../../simulation/ai'
import type { Step } from '../rules/reply'
import { touchConversation, type Channel } from './conversations'

/** One turn of a conversation. */
export interface Turn {
  conversation: string
  channel: Channel
  language: Language
  /** Absent where the agent speaks of its own accord. */
  question?: { text: string; pictures: string[]; clientMessageId: string }
  /**
   * Remarks and tool calls in the order in which they are told, before the answer.
   */
  steps: Step[]
  answer: string
  script?: AiScript
}

export type ResponseJob = Job<Turn, void>

export const TEXT_DELTA = 'response.output_text.delta'
export const REMARK_DONE = 'response.intermediate_text.done'

const THINKING_MS = 400
const TOOL_MS = 350
const REMARK_MS = 300
const ANSWER_MS = 1800

type Told = [event: string, data: unknown]

/**
 * A remark is told in pieces and then closed with its full text, which lets responseOf start the
 * text afresh. A tool call gives two frames with a pause between them, and both bear the same id,
 * so that a client can match the result to the call.
 */
async function* tellStep(job: RunningJob<Turn>, step: Step, id: string): AsyncGenerator<Told> {
  if ('says' in step) {
    for await (const delta of inPieces(job, step.says, REMARK_MS)) yield [TEXT_DELTA, { delta }]
    yield [REMARK_DONE, { text: step.says }]
    return
  }
  const call = { id, type: 'function_call', name: step.tool, arguments: JSON.stringify(step.input) }
  yield ['response.output_item.added', { item: call }]
  await pause(job, TOOL_MS)
  const result = { id, type: 'function_call_output', name: step.tool, output: JSON.stringify(step.output) }
  yield ['response.output_item.done', { item: result }]
}

/**
 * run skips told frames by their count, so the same input has to give the same frames in the same
 * order. The ids of calls are therefore made from the job and the index of the step.
 */
async function* tell(job: RunningJob<Turn>): AsyncGenerator<Told> {
  const { steps, answer, script } = job.input
  yield ['response.created', {}]
  // Frames from a script take the place of the thinking, the steps and the answer.
  if (script?.frames) {
    for (const { event = 'message', data } of script.frames) {
      await pause(job, REMARK_MS)
      yield [event, data]
    }
    return
  }
  // This has the event of a text piece but no delta field, so responseOf adds nothing to the text
  // for it.
  yield [TEXT_DELTA, { reasoning_delta: '…' }]
  await pause(job, THINKING_MS)
  for (const [index, step] of steps.entries()) yield* tellStep(job, step, `call_${job.id}_${index}`)
  for await (const delta of inPieces(job, answer, ANSWER_MS)) yield [TEXT_DELTA, { delta }]
  if (!script?.error) yield ['response.output_text.done', {}]
}

export const agentResponseJob: JobKind<Turn, void> = {
  name: 'agent-response',
  afterRestart: 'resume',
  async run(job) {
    // If three frames were told before a restart, the counter goes from 3 to 0 over the first
    // three, and the fourth is the first to be emitted.
    let toldBefore = framesOf(job.backend, job.id).length
    for await (const [event, data] of tell(job)) if (toldBefore-- <= 0) job.emit(event, data)
    // Thrown after the frames, so a scripted failure comes after the text that was told.
    if (job.input.script?.error) throw new Error(job.input.script.error)
  },
  // A failure emits its error first and the ending after it. The ending's name, such as
  // response.failed, is what responseOf reads the status from. Touching the conversation moves it
  // up the list when the answer ends.
  onEnd({ status, error, input }, { backend, emit }) {
    const message = error === INTERRUPTED ? agentTexts.texts.refusal.interrupted[input.language] : error
    if (status === 'failed') emit('error', { error: { code: 'response_failed', message } })
    emit(`response.${status}`, { status })
    touchConversation(backend, input.conversation)
  },
}
