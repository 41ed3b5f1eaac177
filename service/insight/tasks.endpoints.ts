/*
 * Lets an account start, follow, list and delete its insights, behind the AI switch. A start turns
 * the request into an InsightOrder, hands it to the jobs and answers with the address of the
 * stream, without waiting for the report. Later calls find the job again through the account:
 * those with an id by way of withInsight, the lists by way of listInsightJobs.
 */
import { filterOfScope } from '@common/insight/scope'
import { clamp } from '@common/numbers'
import { ServiceCode } from '@common/service/answer'
import reportTexts from '@common/texts/insightReport'
import insightTexts from '@common/texts/insightService'
import { isTimeZone } from '@common/timeZone'
import { behindAiSwitch } from '../accounts/aiSwitch'
import { timeZoneOf } from '../accounts/timeZone'
import { refuse } from '../http/answers'
import { eventStream } from '../http/eventStream'
import type { AccountCall, Endpoints, Handler } from '../http/routes'
import { zoneClock } from '../time'
import { insightJob, type InsightJob, type InsightOrder } from './insight.job'
import {
  chatIdOf,
  countInsights,
  describeInsight,
  findInsightJob,
  listInsightJobs,
  markViewed,
  streamAddressOf,
} from './insights'
import { findTemplate } from './templates'

const { refusals } = insightTexts.texts
const { modal: titles } = reportTexts.texts.memoInsight
const RUNNING_LIMIT = 3
const LARGEST_PAGE = 100

/** Null for a perspective that doesn't exist. */
function orderOf(call: AccountCall): InsightOrder | null {
  const { backend, fields, session, language } = call
  const zone = isTimeZone(fields.text('timezone'))
    ? fields.text('timezone')
    : timeZoneOf(backend, session.account)
  const source = fields.text('source')
  const slugs = fields.texts('memo_slugs')
  // Chosen memos win over a template_id. An empty array would count as a choice too, and the job
  // would then end with the tooFew refusal.
  if (slugs) {
    const title =
      source === 'memo' ? titles.title_memo : source === 'search' ? titles.title_search : titles.title_related
    // With 0 and an empty prompt, angleOf finds no perspective and takes the newest of the chosen
    // memos.
    return { source, zone, language, title: title[language], template_id: 0, prompt: '', memos: { slugs } }
  }
  const template = findTemplate(call, fields.integer('template_id'))
  if (!template) return null
  // Today is the date where the user lives: at 23:30 UTC on 1 March it is already 2 March in
  // Tokyo. The filter is settled here, so a run that goes past midnight keeps its days.
  const filter = filterOfScope(template.scope, zoneClock(zone).textOf(backend.now()).slice(0, 10))
  const { id, title, prompt } = template
  // Title and prompt go into the order itself, so a perspective that is changed or deleted later
  // leaves this insight as it was.
  return { source, zone, language, title, template_id: id, prompt, memos: { filter } }
}

function startInsight(call: AccountCall) {
  const { backend, session, language } = call
  // Nothing is awaited between this count and the start. An await in between would let two
  // requests both count two running tasks and end up with four.
  if (listInsightJobs(backend, session.account, { only: 'running' }).length >= RUNNING_LIMIT)
    return refuse(refusals.runningLimit[language], ServiceCode.insightRunning)
  const order = orderOf(call)
  if (!order) return refuse(refusals.noPerspective[language])
  const job = backend.jobs.start(insightJob, session.account, order)
  return { task_id: String(job.id), stream_url: streamAddressOf(job), status: job.status }
}

/**
 * Looks the job up before the handler runs. An id that is no whole number, is unknown or belongs
 * to another account gets the same refusal, so the answer doesn't tell which it was.
 */
const withInsight =
  (handler: (call: AccountCall, job: InsightJob) => unknown): Handler<AccountCall> =>
  (call) => {
    const job = findInsightJob(call.backend, call.session.account, call.path.id!)
    return job ? handler(call, job) : refuse(refusals.noInsight[call.language])
  }

export const insightTaskEndpoints: Endpoints = {
  account: behindAiSwitch({
    'POST /api/v2/memo/insight/tasks': startInsight,

    // Every reader gets it from its start.
    'GET /api/v2/memo/insight/tasks/:id/stream': withInsight(({ backend }, job) =>
      eventStream(backend.jobs.follow(job.id, 0), ({ event, data }) => {
        // Gives a delta the shape of a chat completion chunk: the piece "Roses" of job 7 goes out
        // with the id "insight-7" and { content: 'Roses' } as the delta of its one choice.
        if (event === 'delta') return { data: { id: chatIdOf(job), choices: [{ delta: data }] } }
        // The end is the bare text [DONE], without an event name. An error keeps its name and its
        // message.
        return event === 'done' ? { data: '[DONE]' } : { event, data }
      }),
    ),

    'GET /api/v2/memo/insight/tasks/status': ({ backend, session }) => {
      // Without a limit of its own, a list stops at the 100 newest.
      const list = (only: 'all' | 'running' | 'unviewed' | 'failed', limit = LARGEST_PAGE) =>
        listInsightJobs(backend, session.account, { only, limit }).map((job) => describeInsight(backend, job))
      return {
        running_tasks: list('running'),
        unviewed_tasks: list('unviewed'),
        failed_tasks: list('failed'),
        running_limit: RUNNING_LIMIT,
        latest_task: list('all', 1)[0] ?? null,
      }
    },

    'GET /api/v2/memo/insight/tasks/:id': withInsight(({ backend, fields }, job) => {
      // Marks before it describes, so that the answer already says viewed. Reading a task that
      // still runs marks nothing, and its report stays unviewed until a read after the end.
      if (fields.text('mark_viewed') !== 'false') markViewed(backend, job)
      return describeInsight(backend, job)
    }),
    'POST /api/v2/memo/insight/tasks/:id/viewed': withInsight(({ backend }, job) => markViewed(backend, job)),

    'GET /api/v2/memo/insight/history': ({ backend, fields, session }) => {
      // Pages count from 1, and 0 or less is taken as the first, which keeps the offset from going
      // below 0.
      const page = Math.max(fields.integer('page') ?? 1, 1)
      // At least 1, because SQLite takes a negative LIMIT as none at all.
      const limit = clamp(fields.integer('page_size') ?? 20, 1, LARGEST_PAGE)
      const source = fields.text('source')
      const jobs = listInsightJobs(backend, session.account, { source, limit, offset: (page - 1) * limit })
      const total = countInsights(backend, session.account, source)
      const history = jobs.map((job) => describeInsight(backend, job))
      // Of 45 insights at 20 a page, page 2 has more, as 40 < 45, and page 3 has not, as 60 is
      // past the total. The total counts the same source as the list, or the two would not fit.
      return { history, page, page_size: limit, total, has_more: page * limit < total }
    },

    'DELETE /api/v1/memo/insight/:id': withInsight(({ backend }, job) => backend.jobs.remove(job.id)),
    'DELETE /api/v1/memo/insight/clear': ({ backend, session }) =>
      listInsightJobs(backend, session.account).forEach(({ id }) => backend.jobs.remove(id)),
  }),
}
