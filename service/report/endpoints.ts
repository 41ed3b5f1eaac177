import { DAY_MS } from '@common/durations'
import { REPORT_YEAR, type AnnualReportStatus } from '@common/service/annualReport'
import reportTexts from '@common/texts/annualReport'
import { accountOf } from '../accounts/accounts'
import { timeZoneOf } from '../accounts/timeZone'
import { refuse } from '../http/answers'
import type { AccountCall, Endpoints } from '../http/routes'
import { findJob, listJobs } from '../jobs/jobs'
import { zoneClock } from '../time'
import { reportJob, type ReportYear } from './report.job'

const LEAST_MEMOS = 30

/** Where an account stands with its report. The key changes whenever the report would. */
function lookAtYear({ backend, session: { account } }: AccountCall) {
  const timeZone = timeZoneOf(backend, account)
  const clock = zoneClock(timeZone)
  const startOf = (year: number) => clock.momentOf(`${year}-01-01`)!
  const year: ReportYear = { timeZone, from: startOf(REPORT_YEAR), until: startOf(REPORT_YEAR + 1) }
  const { count, changes } = backend.database.get<{ count: number; changes: number }>(
    `SELECT count(*) AS count, total(updated_at + id) AS changes FROM memos
     WHERE account = ? AND deleted_at = 0 AND created_at >= ? AND created_at < ?`,
    [account, year.from, year.until],
  )!
  const dayOf = (moment: number) => Date.parse(clock.textOf(moment).slice(0, 10)) / DAY_MS
  const state: AnnualReportStatus = {
    status: count < LEAST_MEMOS ? 'not_eligible' : 'eligible',
    days_since_register: dayOf(backend.now()) - dayOf(accountOf(backend, account).created_at) + 1,
  }
  return { year, state, key: `${timeZone} ${count} ${changes}` }
}

/** Clients ask once and never again, so the answer waits for the report. Others are answered meanwhile. */
async function showReport(call: AccountCall) {
  const { backend, session, language } = call
  const { year, state, key } = lookAtYear(call)
  if (state.status === 'not_eligible') return state

  for (const job of listJobs(backend, reportJob, session.account))
    if (job.status !== 'running' && (job.key !== key || job.status !== 'completed'))
      backend.jobs.remove(job.id)
  const { id } = backend.jobs.start(reportJob, session.account, year, key)
  // It tells nothing on its way: this only waits for its end.
  await backend.jobs.follow(id).next()
  const report = findJob(backend, reportJob, session.account, { id })?.result
  return report ? { ...state, status: 'completed', ...report } : refuse(reportTexts.texts.failed[language])
}

export const reportEndpoints: Endpoints = {
  account: {
    'GET /api/v1/annual_report/status': (call) => lookAtYear(call).state,
    'GET /api/v1/annual_report/detail': showReport,
    // There is no queue here in which a place could be kept.
    'POST /api/v1/annual_report/reserve': () => null,
  },
}
