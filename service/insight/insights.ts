/** An account's insights, as clients see them. */
import type { Backend } from '../backend'
import { findJob, selectJobs } from '../jobs/jobs'
import { zoneClock } from '../time'
import { failureOf, insightJob, type InsightJob } from './insight.job'

const CHAT_PREFIX = 'insight-'

export const chatIdOf = (job: InsightJob): string => CHAT_PREFIX + job.id
export const streamAddressOf = (job: InsightJob): string => `memo/insight/tasks/${job.id}/stream`

/** By its task id, its insight id or its chat id. */
export function findInsightJob(backend: Backend, account: number, anyId: string): InsightJob | null {
  const id = Number(anyId.replace(CHAT_PREFIX, ''))
  return Number.isSafeInteger(id) ? findJob(backend, insightJob, account, { id }) : null
}

const CONDITIONS = {
  all: 'TRUE',
  running: `status = 'running'`,
  failed: `status = 'failed'`,
  unviewed: `status = 'completed' AND id NOT IN (SELECT job FROM viewed_insights)`,
}

interface Choice {
  only?: keyof typeof CONDITIONS
  source?: string
  offset?: number
  limit?: number
}

const OF_ACCOUNT = `account = ?1 AND kind = 'insight' AND ?2 IN ('', input ->> 'source')`

/** Newest first. */
export const listInsightJobs = (
  backend: Backend,
  account: number,
  { only = 'all', source = '', offset = 0, limit = -1 }: Choice = {},
): InsightJob[] =>
  selectJobs(backend, `${OF_ACCOUNT} AND ${CONDITIONS[only]} ORDER BY id DESC LIMIT ?3 OFFSET ?4`, [
    account,
    source,
    limit,
    offset,
  ])

export const countInsights = ({ database }: Backend, account: number, source = ''): number =>
  database.get<{ count: number }>(`SELECT count(*) AS count FROM jobs WHERE ${OF_ACCOUNT}`, [
    account,
    source,
  ])!.count

/** Only a finished report can have been seen. */
export function markViewed({ database }: Backend, job: InsightJob): void {
  if (job.status === 'completed') database.run('INSERT OR IGNORE INTO viewed_insights VALUES (?)', job.id)
}

/**
 * It names no `memo_slug`: clients delete by that name where there is one, which would take all insights of a memo
 * along with one of them.
 */
export function describeInsight({ database }: Backend, job: InsightJob) {
  const { title, source, template_id, zone } = job.input
  return {
    task_id: String(job.id),
    insight_id: String(job.id),
    chat_id: chatIdOf(job),
    insight: { chat_id: chatIdOf(job) },
    status: job.status,
    viewed: database.get('SELECT job FROM viewed_insights WHERE job = ?', job.id) !== null,
    title,
    formatted_title: title,
    source,
    template_id,
    template_name: template_id ? title : '',
    created_at: zoneClock(zone).textOf(job.created_at),
    stream_url: job.status === 'running' ? streamAddressOf(job) : undefined,
    error_message: job.status === 'failed' ? failureOf(job) : undefined,
    content: job.result?.content ?? '',
    think: job.result?.think ?? '',
    ref_slugs: job.result?.ref_slugs ?? [],
  }
}

/** Null for one that was deleted. */
export function findInsight(backend: Backend, account: number, anyId: string) {
  const job = findInsightJob(backend, account, anyId)
  return job && describeInsight(backend, job)
}
