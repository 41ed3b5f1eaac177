import { isRecord, isText } from '@common/checks'
import { announceMemos } from '../memos/announce'
import type { MemoAction } from '../records'
import { rowsWith } from '../rowsWith'
import { pullMemo } from './pullMemos'
import type { Waiting } from './pushQueue'
import { countRefusal, isMemoGone, markSent } from './refusals'
import type { SyncRun } from './syncRun'

/** What an entry of the answer's `results` says when there is nothing left to delete. */
const DONE = ['deleted', 'already_deleted', 'not_found']

/** Moves memos to the service's recycle bin. False when others had better wait for the next sync. */
export async function pushDeletes(run: SyncRun, waiting: readonly Waiting[]): Promise<boolean> {
  const { ApiClient } = run.context.services
  const batch = await markSent(run.context, waiting)
  if (!batch.length) return true
  const answer = await run.request('v2', (options) => ApiClient.callMemoBatchDelete(slugsOf(batch), options))
  if (answer.kind === 'done') await finish(run, batch, doneSlugs(answer.data))
  else if (answer.kind === 'refused' && isMemoGone(answer)) await finish(run, batch, slugsOf(batch))
  else {
    if (answer.kind === 'refused') await countRefusal(run.context, batch)
    return false
  }
  return true
}

/**
 * Deletes memos for good. `known_versions` tells which version of each the user gave up: the local service leaves a
 * memo alone that was written to since, and does not name it in its answer.
 */
export async function pushForceDeletes(run: SyncRun, queued: readonly Waiting[]): Promise<void> {
  const { database, services } = run.context
  const actions = await markSent(run.context, queued)
  if (!actions.length) return
  const slugs = slugsOf(actions)
  const memos = await rowsWith(database.memos, 'slug', slugs)
  const known_versions = Object.fromEntries(memos.map(({ slug, updated_at_long }) => [slug, updated_at_long]))
  const answer = await run.request('v1', (options) =>
    services.ApiClient.post('/memo/batch_force_delete', { slugs, known_versions }, options),
  )
  if (answer.kind === 'failed') return
  if (answer.kind === 'refused')
    return isMemoGone(answer) ? finish(run, actions, slugs) : countRefusal(run.context, actions)
  const done = new Set(doneSlugs(answer.data))
  await finish(run, actions, [...done])
  // The merge decides whether they are still to be erased.
  for (const slug of slugs.filter((slug) => !done.has(slug))) {
    await pullMemo(run, slug)
    run.isOutdated = true
  }
}

const slugsOf = (actions: readonly MemoAction[]) => [...new Set(actions.map(({ slug }) => slug))]

async function finish({ context }: SyncRun, actions: readonly MemoAction[], slugs: readonly string[]) {
  const finished = new Set(slugs)
  const done = actions.filter(({ slug }) => finished.has(slug))
  await context.database.memo_actions.bulkDelete(done.map(({ id }) => id!))
  await announceMemos(context, slugs)
}

/** The slugs with which the service is finished. One that it does not name stays queued. */
function doneSlugs(data: unknown): string[] {
  if (!isRecord(data)) return []
  const lists = [data.deleted_slugs, data.already_deleted_slugs, data.skipped_slugs]
  const results = Array.isArray(data.results) ? data.results.filter(isRecord) : []
  return [
    ...lists.flatMap((list) => (Array.isArray(list) ? list : [])),
    ...results
      .filter(({ code }) => DONE.includes(code as string))
      .map(({ slug, memo_slug }) => slug ?? memo_slug),
  ].filter(isText)
}
