/*
 * Tells a client how the account's map stands, and starts a run that makes a new one. Both
 * requests look at the same two sources: the latest job, which knows about the last run, and the
 * stored document, which holds the last map that was made. The compute request asks stateOf
 * whether a new run is allowed, so the can_update that a client reads is also the rule that is
 * enforced.
 */
import type { CognitiveMapResult } from '@common/service/cognitiveMap'
import mapTexts from '@common/texts/cognitiveMap'
import { behindAiSwitch } from '../accounts/aiSwitch'
import { timeZoneOf } from '../accounts/timeZone'
import { refuse } from '../http/answers'
import type { AccountCall, Endpoints } from '../http/routes'
import { INTERRUPTED, listJobs } from '../jobs/jobs'
import { readDocument } from '../storage/documents'
import { zoneClock } from '../time'
import { MAP_DOCUMENT, mapJob } from './map.job'

const texts = mapTexts.texts.cognitive_map_sheet

const latestJob = ({ backend, session }: AccountCall) =>
  listJobs(backend, mapJob, session.account, { limit: 1 })[0]

function stateOf(call: AccountCall): CognitiveMapResult {
  const { backend, session, language } = call
  const job = latestJob(call)
  if (job?.status === 'running') return { status: job.progress ?? 'pending', can_update: false }

  // Only a run that made a map counts against the month; one that made none leaves the last map as it is.
  const map = readDocument<CognitiveMapResult>(backend, session.account, MAP_DOCUMENT)
  if (map) {
    const clock = zoneClock(timeZoneOf(backend, session.account))
    // Year and month in the account's own time zone: a map made on 31 January can be renewed on 1
    // February.
    const monthOf = (moment: number) => clock.textOf(moment).slice(0, 7)
    const can_update = monthOf(map.updated_at) !== monthOf(backend.now())
    // Later spreads win, so status comes last. After a failed or skipped run the old map still
    // reads as completed, with the reason beside it.
    return { ...map.value, ...job?.result, ...failureOf(), status: 'completed', can_update }
  }
  if (!job) return { status: 'none', can_update: true }
  return { status: job.result ? 'skipped' : 'failed', ...job.result, ...failureOf(), can_update: true }

  function failureOf() {
    if (job?.status !== 'failed') return {}
    return { error_message: job.error && job.error !== INTERRUPTED ? job.error : texts.interrupted[language] }
  }
}

export const mapEndpoints: Endpoints = {
  account: behindAiSwitch({
    'GET /api/v1/contour': stateOf,

    'POST /api/v1/contour/compute': (call) => {
      const { backend, session, language } = call
      const known = latestJob(call)
      if (known?.status !== 'running') {
        if (!stateOf(call).can_update) return refuse(texts.update_unavailable[language])
        // Only the job goes; the stored map stays readable until a run overwrites it.
        if (known) backend.jobs.remove(known.id)
        backend.jobs.start(mapJob, session.account, { timeZone: timeZoneOf(backend, session.account) })
      }
      return { status: 'pending' }
    },
  }),
}
