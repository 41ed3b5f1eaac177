/** A response as clients read it. It is put together from the frames told so far, so text and position always agree. */
import { isRecord } from '@common/checks'
import type { Backend } from '../../backend'
import { fileAddress } from '../../files/addresses'
import type { RawAnswer } from '../../http/answers'
import { eventStream, type StreamEvent } from '../../http/eventStream'
import { findJob, framesOf, type Frame } from '../../jobs/jobs'
import { picturePath } from './pictures'
import { agentResponseJob, REMARK_DONE, TEXT_DELTA, type ResponseJob } from './response.job'

const ENDINGS = ['response.completed', 'response.failed', 'response.canceled']

export const responseId = (job: number): string => `resp_${job}`

/** 0, which no job has, for anything but the id of a response. */
export const jobOfResponse = (id: string): number => Number(/^resp_(\d{1,15})$/.exec(id)?.[1] ?? 0)

export const findResponse = (backend: Backend, account: number, id: number): ResponseJob | null =>
  findJob(backend, agentResponseJob, account, { id })

const fieldsOf = ({ data }: Frame) => (isRecord(data) ? data : {})

export function responseOf(backend: Backend, job: ResponseJob, frames = framesOf(backend, job.id)) {
  const { conversation, channel, question } = job.input
  const id = responseId(job.id)
  const remarks: object[] = []
  let text = ''
  for (const frame of frames) {
    const { delta = '', text: remark } = fieldsOf(frame)
    if (frame.event === TEXT_DELTA) text += String(delta)
    if (frame.event !== REMARK_DONE) continue
    remarks.push({
      id: `msg_${id}_${frame.number}`,
      type: 'output_text',
      text: remark,
      sequence_number: frame.number,
    })
    text = ''
  }
  const ending = frames.find(({ event }) => ENDINGS.includes(event))
  return {
    id,
    status: ending ? ending.event.slice('response.'.length) : 'in_progress',
    conversation: { id: conversation },
    sequence_number: frames.at(-1)?.number ?? 0,
    output: text ? [...remarks, { id: `msg_${id}`, type: 'output_text', text }] : remarks,
    output_text: text,
    metadata: { client_message_id: question?.clientMessageId, channel, input_hidden: !question },
    input_text: question?.text ?? '',
    input_files: (question?.pictures ?? []).map((file_id) => ({
      type: 'input_image',
      file_id,
      content_url: fileAddress(backend, picturePath(job.account, file_id)),
    })),
  }
}

const dataOf = (job: ResponseJob, frame: Frame) => ({
  type: frame.event,
  sequence_number: frame.number,
  response_id: responseId(job.id),
  conversation_id: job.input.conversation,
  ...fieldsOf(frame),
})

/** What a client needs to show the steps of a response again. Its text stands in the response itself. */
export const stepsOf = (job: ResponseJob, frames: readonly Frame[]): object[] =>
  frames.filter((frame) => !fieldsOf(frame).delta).map((frame) => dataOf(job, frame))

export function streamResponse(backend: Backend, job: ResponseJob, after: number): RawAnswer {
  function shape(frame: Frame): StreamEvent {
    const { event, number } = frame
    if (event !== 'response.created' && !ENDINGS.includes(event)) return { event, data: dataOf(job, frame) }
    const response = responseOf(backend, job, framesOf(backend, job.id).slice(0, number))
    return { event, data: { response, ...dataOf(job, frame) } }
  }
  const last = framesOf(backend, job.id).at(-1)
  if (job.status === 'running' || !last || after < last.number)
    return eventStream(backend.jobs.follow(job.id, after), shape)
  // The reader has all. Without a number the end is not dropped as a repetition, so they stop asking.
  const { event, data } = shape(last)
  return eventStream([{ event, data: { ...(data as object), sequence_number: undefined } }])
}
