/*
 * Takes questions to the agent and gives out the responses, whole or as a stream. A new question
 * is checked, matched to a conversation or given a new one, and handed to respond, which starts a
 * job. That job is then either read as it stands or followed frame by frame. Later reads and
 * cancellations find the job again by the id in the path, within the caller's own account. What
 * goes wrong in asking comes back as a Refusal value, which the handler passes on.
 */
import { isRecord } from '@common/checks'
import { memoUrls } from '@common/pages/memoAddress'
import agentTexts from '@common/texts/serviceAgent'
import type { AccountCall, Endpoints } from '../../http/routes'
import { findJob } from '../../jobs/jobs'
import { takeScript } from '../../simulation/ai'
import { insightCardOf } from '../insightContext'
import { agentHandlers, Refusal, refusals } from '../refusals'
import { answerQuestion } from '../rules/answer'
import { shorten } from '../../words'
import { addConversation, conversationOfInsight, findConversation, jobsOfConversation } from './conversations'
import { hasPicture, receivePicture } from './pictures'
import { respond } from './respond'
import { agentResponseJob, type ResponseJob } from './response.job'
import { findResponse, jobOfResponse, responseOf, streamResponse } from './responses'

const LONGEST_TITLE = 30
/** So many earlier questions may belong to a wish that the agent had to ask back about. */
const MOST_EARLIER = 4

/**
 * Anything missing or of another type becomes an empty string, so callers need just one test.
 */
const textIn = (value: unknown, name: string): string =>
  isRecord(value) && typeof value[name] === 'string' ? value[name] : ''

/** A question is a text, or a list of messages with parts. */
function readQuestion({ fields }: AccountCall) {
  const input: unknown = fields.all.input
  // Messages without a list of parts are skipped. Two messages with the texts Hi and there give
  // one question of two lines, and a plain text is treated as a single part.
  const parts = Array.isArray(input)
    ? input.flatMap((message: unknown): unknown[] =>
        isRecord(message) && Array.isArray(message.content) ? message.content : [],
      )
    : [{ text: input }]
  const all = (name: string) => parts.map((part) => textIn(part, name)).filter(Boolean)
  const clientMessageId = textIn(fields.all.metadata, 'client_message_id')
  return { text: all('text').join('\n').trim(), pictures: all('file_id'), clientMessageId }
}

/**
 * The checks come before the first change, so a refused question leaves no empty conversation
 * behind. It has to run inside a write, as its handler does it.
 */
function ask(call: AccountCall): ResponseJob | Refusal {
  const { backend, fields, language, request } = call
  const { account } = call.session
  const question = readQuestion(call)
  // The header goes before the message id. Empty ones become undefined, and the question then has
  // no key.
  const key = request.headers['x-client-request-id'] || question.clientMessageId || undefined
  const known = key && findJob(backend, agentResponseJob, account, { key })
  // This has to stand before the check for a running answer: a repeated request would otherwise be
  // refused because of its own first attempt.
  if (known) return known

  if (!question.text && question.pictures.length === 0) return refusals.emptyQuestion
  if (!question.pictures.every((id) => hasPicture(backend, account, id))) return refusals.noPicture
  const wanted = textIn(fields.all.conversation, 'id')
  // A conversation that is named wins, and the insight is then not looked at.
  const insightId = wanted ? '' : fields.text('insight_id')
  const insight = insightId ? insightCardOf(backend, account, insightId) : null
  if (insightId && !insight) return refusals.noInsight
  // With neither given, the search is for an empty id, which no conversation has, so a new one is
  // made further down.
  const earlier = insight
    ? conversationOfInsight(backend, account, insight.insight_id)
    : findConversation(backend, account, wanted)
  if (wanted && !earlier) return refusals.noConversation
  // A conversation has one running response at a time, which is what lets active_job be a single
  // number.
  if (earlier?.active_job) return refusals.stillAnswering

  // Asked for after the checks, so a question refused above does not reach the script.
  const script = takeScript(backend, account, 'agent')
  // A scripted refusal needs just a code: the status is then 429, and the code serves as the
  // message in all three languages.
  if (isRecord(script?.refuse)) {
    const {
      status = 429,
      code,
      message = code,
    } = script.refuse as { status?: number; code: string; message?: string }
    return new Refusal(status, code, { zh: message, en: message, 'zh-TW': message })
  }
  // Links to memos shrink to one character before the cut, so that an address does not use up the
  // 30 characters. A question of pictures alone leaves this empty and gets the untitled text,
  // unless an insight lends its title.
  const ownTitle = shorten(question.text.replace(memoUrls(), '@'), LONGEST_TITLE)
  const title = insight?.title || ownTitle || agentTexts.texts.untitled[language]
  const conversation =
    earlier?.id ?? addConversation(backend, account, { channel: 'api', title, insight: insight?.insight_id })
  // The four newest come newest first and are turned round, so the rule reads them in the order
  // they were asked. A turn without a question counts as an empty text. The present question is
  // not among them, as its job has not started yet.
  const earlierQuestions = (earlier ? jobsOfConversation(backend, earlier.id, undefined, MOST_EARLIER) : [])
    .map((job) => findResponse(backend, account, job)?.input.question?.text ?? '')
    .toReversed()
  return respond(
    backend,
    account,
    { conversation, channel: 'api', language, question, script, key },
    (reply, agent) => {
      // Comes before the rule's own writing, so the mention of the insight opens the reply.
      if (insight) reply.write(agentTexts.texts.search.insight, { title: insight.title })
      answerQuestion(reply, agent, {
        text: question.text,
        hasPicture: question.pictures.length > 0,
        earlier: earlierQuestions,
      })
    },
  )
}

/** Tasks run by themselves here, so a link to a run leads to the response that it gave. */
function findExecution({ backend, fields, session }: AccountCall): ResponseJob | Refusal {
  // A malformed id becomes 0 and finds nothing. The check of the channel keeps the id of an
  // ordinary response from passing as a run.
  const job = findResponse(backend, session.account, jobOfResponse(fields.text('cron_execution_id')))
  return job?.input.channel === 'cron' ? job : refusals.noExecution
}

const responseOfPath = ({ backend, path, session }: AccountCall) =>
  findResponse(backend, session.account, jobOfResponse(path.id!))

export const agentResponseEndpoints: Endpoints = {
  account: {
    ...agentHandlers({ 'POST /api/v1/agent/files': receivePicture }),
    ...agentHandlers(
      {
        'POST /api/v1/agent/responses': (call) => {
          const { backend, fields } = call
          // One write spans the search for a repeated key, the check for a running answer and the
          // start of the job, so these belong together. respond opens its own write inside this
          // one.
          const job = fields.has('cron_execution_id')
            ? findExecution(call)
            : backend.database.write(() => ask(call))
          if (job instanceof Refusal) return job
          return fields.flag('stream') ? streamResponse(backend, job, 0) : responseOf(backend, job)
        },

        'GET /api/v1/agent/responses/:id': (call) => {
          const job = responseOfPath(call)
          if (!job) return refusals.noResponse
          const response = responseOf(call.backend, job)
          if (!call.fields.flag('stream')) return response
          // Without a position the stream begins at the first frame. If seven frames have been
          // told, 7 is still accepted and 8 is refused.
          const after = call.fields.integer('starting_after') ?? 0
          return after > response.sequence_number
            ? refusals.positionLost
            : streamResponse(call.backend, job, after)
        },

        'POST /api/v1/agent/responses/:id/cancel': (call) => {
          const job = responseOfPath(call)
          if (!job) return refusals.noResponse
          call.backend.jobs.cancel(job.id)
          // The frames are read anew here, so an ending that the cancellation has already written
          // shows in the status.
          return responseOf(call.backend, job)
        },
      },
      { isBare: true },
    ),
  },
}
