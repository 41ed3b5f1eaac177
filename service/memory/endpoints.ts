/*
 * Serves the memory that a job extracts from an account's memos: starting the extraction and
 * telling how it stands, paging through the fragments, editing the two documents, and a simulated
 * chat that quotes them. Fragments and questions live in the job's result, while the documents are
 * stored apart from it. Removing a job therefore loses its fragments but not the documents, and
 * edits show up in the status without touching the job.
 */
import { filterOfScope } from '@common/insight/scope'
import type { MemoryColdstartStatus } from '@common/memory'
import { clamp } from '@common/numbers'
import memoryTexts from '@common/texts/memoryService'
import { behindAiSwitch } from '../accounts/aiSwitch'
import { timeZoneOf } from '../accounts/timeZone'
import { refuse } from '../http/answers'
import { eventStream, type StreamEvent } from '../http/eventStream'
import type { AccountCall, Endpoints } from '../http/routes'
import { INTERRUPTED, listJobs } from '../jobs/jobs'
import { inPieces, simulatedLine, takeScript } from '../simulation/ai'
import { zoneClock } from '../time'
import { readMemoryDocs, writeMemoryDocs } from './memory'
import { memoryJob } from './memory.job'

const { refusals, chat } = memoryTexts.texts
const LARGEST_PAGE = 100
const MOST_CLUES = 5

const latestJob = ({ backend, session }: AccountCall) =>
  listJobs(backend, memoryJob, session.account, { limit: 1 })[0]

function statusOf(call: AccountCall): MemoryColdstartStatus {
  const job = latestJob(call)
  if (!job) return { status: 'none' }
  // What the job has saved wins over pending, and the returns below set their own status after
  // this spread.
  const progress = { status: 'pending', ...job.progress, attempt_id: job.id }
  if (job.status === 'running') return progress
  if (job.result) {
    // Read from the store and not from the job, so that the user's edits are included.
    const docs = readMemoryDocs(call.backend, job.account)
    return { ...progress, ...docs, status: 'completed', questions: job.result.questions }
  }
  // The mark of an interrupted run is not meant for reading, so it is replaced by a text in the
  // user's language, as is a missing error.
  const error_message =
    job.error && job.error !== INTERRUPTED ? job.error : refusals.interrupted[call.language]
  return { ...progress, status: 'failed', error_message }
}

/** One at a time. A finished memory is made anew only by force: the user may have edited it. */
function startExtraction(call: AccountCall): MemoryColdstartStatus {
  const { backend, fields, session, language } = call
  const known = latestJob(call)
  // Force does not stop a run that is under way. A failed run has no result and can be repeated
  // without force.
  if (known?.status === 'running' || (known?.result && !fields.flag('force'))) return statusOf(call)
  const zone = timeZoneOf(backend, session.account)
  const days = { date_range: 'custom', start_date: fields.text('begin_at'), end_date: fields.text('end_at') }
  const scope = { ...days, tag_range: 'include', tags: fields.texts('tags') }
  // The filter gets today's date as it is in the account's time zone, which can differ from the
  // server's.
  const filter = filterOfScope(scope, zoneClock(zone).textOf(backend.now()).slice(0, 10))
  // From here until the new run is done, the list of fragments is empty.
  for (const { id } of listJobs(backend, memoryJob, session.account)) backend.jobs.remove(id)
  backend.jobs.start(memoryJob, session.account, { filter, zone, language })
  return statusOf(call)
}

function answerOf({ backend, fields, session, language }: AccountCall): string {
  // False when the client did not ask for the memory, which then ends in the same answer as having
  // none.
  const docs = fields.flag('with_memory_docs') && readMemoryDocs(backend, session.account)
  if (!docs) return chat.withoutMemory[language]
  // Picks the list lines that writeDocs makes, those of memory_md first. With three there and four
  // in user_md, the answer quotes all three and the first two of the others.
  const clues = `${docs.memory_md}\n${docs.user_md}`.split('\n').filter((line) => line.startsWith('- '))
  return [chat.withMemory[language], clues.slice(0, MOST_CLUES).join('\n'), chat.advice[language]].join(
    '\n\n',
  )
}

async function* chatEvents(call: AccountCall): AsyncGenerator<StreamEvent> {
  const { backend, session, language } = call
  const script = takeScript(backend, session.account, 'memory-chat')
  const text = script?.text ?? `${answerOf(call)}\n\n> ${simulatedLine(language)}`
  for await (const content of inPieces({ backend, account: session.account }, text))
    yield { data: { choices: [{ delta: { content } }] } }
  yield { data: '[DONE]' }
}

export const memoryEndpoints: Endpoints = {
  account: behindAiSwitch({
    'GET /api/v1/memories/coldstart': statusOf,
    'POST /api/v1/memories/coldstart': startExtraction,

    'GET /api/v1/memories': (call) => {
      const page = Math.max(call.fields.integer('page') ?? 1, 1)
      // A page_size of 500 becomes 100, and 0 becomes 1. Page 3 with size 20 covers fragments 40
      // to 59, counted from 0; a page behind the end is empty.
      const size = clamp(call.fields.integer('page_size') ?? LARGEST_PAGE, 1, LARGEST_PAGE)
      return { memories: latestJob(call)?.result?.fragments.slice((page - 1) * size, page * size) ?? [] }
    },

    'PUT /api/v1/memories/docs': ({ backend, fields, session, language }) => {
      const docs = readMemoryDocs(backend, session.account)
      if (!docs) return refuse(refusals.noMemory[language])
      // A field that was not sent leaves its document as it is.
      for (const name of ['user_md', 'memory_md'] as const)
        if (fields.has(name)) docs[name] = fields.text(name)
      writeMemoryDocs(backend, session.account, docs)
      return docs
    },

    'POST /api/v1/memories/chat': (call) => eventStream(chatEvents(call)),
  }),
}
