/** What becomes of changes that the service refuses. */
import { GoneText, ServiceCode } from '@common/service/answer'
import { today, todayLong } from '@common/dates'
import type { Refused } from '@web/services'
import type { DataContext } from '../context'
import { attachmentsOf, collectRemoteFileIds, fieldsFor, idOf, isPending } from '../files/fileLists'
import { insertMemo } from '../memos/addMemo'
import { keepConflictCopy } from '../memos/conflictCopy'
import { setKnownVersion } from '../memos/knownVersions'
import { purgedAt } from '../memos/purge'
import { actionsOf, MOST_REFUSALS } from '../memos/queue'
import { storeMemo } from '../memos/storeMemos'
import { isLive, type MemoAction } from '../records'
import { findOwnWork } from './merge'
import { filesFromService } from './serverRecords'
import type { SyncRun } from './syncRun'

/** The memo exists no more, not even in a recycle bin. */
export const isMemoGone = ({ message }: Refused): boolean => message.trim() === GoneText.memo

export const isOutdated = ({ code }: Refused): boolean => code === ServiceCode.writeConflict

/**
 * Remembers that the service may have got these changes, whatever becomes of the answer. Answers those that
 * still wait: the user may have taken others back since the queue was read.
 */
export function markSent(
  { database, services }: DataContext,
  actions: readonly Pick<MemoAction, 'id'>[],
): Promise<MemoAction[]> {
  const { memo_actions } = database
  const sent_at = todayLong(services.environment.clock.now())
  return database.transaction('rw', memo_actions, async () => {
    const waiting = (await memo_actions.bulkGet(actions.map(({ id }) => id!))).filter((action) => !!action)
    await memo_actions.bulkPut(waiting.map((action) => ({ ...action, sent_at })))
    return waiting
  })
}

/** Counts a refusal. The last one that we accept takes the change out of the queue. */
export async function countRefusal(
  { database }: DataContext,
  actions: readonly Pick<MemoAction, 'id'>[],
): Promise<void> {
  const count = (action: MemoAction, row: object) => {
    action.fail_count = (action.fail_count ?? 0) + 1
    // What was refused did not arrive.
    delete action.sent_at
    delete action.created_as
    if (action.fail_count >= MOST_REFUSALS) delete (row as { value?: MemoAction }).value
  }
  const { memo_actions } = database
  await Promise.all(actions.map(({ id }) => memo_actions.where('id').equals(id!).modify(count)))
}

/**
 * Another device purged the memo for good, and nothing of it waits for the service any more. A memo that
 * was brought back here is written anew, and what is here alone goes into a copy, also from the recycle bin. What
 * nobody wants any more waits in the bin for the next pull.
 */
export async function acceptGoneMemo(run: SyncRun, slug: string): Promise<void> {
  const { context } = run
  const { database, services } = context
  const now = services.environment.clock.now()
  await run.change(async () => {
    const queued = await actionsOf(context, slug)
    const known = await database.memo_content_histories.where('slug').equals(slug).toArray()
    await database.memo_actions.bulkDelete(queued.map(({ id }) => id!))
    await setKnownVersion(database, slug, null)
    const memo = await database.memos.where('slug').equals(slug).first()
    if (!memo) return
    const isWrittenAnew = isLive(memo) && queued.some(({ action }) => action === 'restore')
    if (isWrittenAnew) {
      const { slug: _slug, fake_slug: _fakeSlug, ...copy } = memo
      await insertMemo(context, copy)
    }
    const isCopied = !isWrittenAnew && findOwnWork({ local: memo, queued, known }).isAhead
    const copy = isCopied ? await keepConflictCopy(context, memo, attachmentsOf(memo)) : null
    const gone = {
      ...memo,
      continued_in: copy?.slug,
      is_deleted_elsewhere: isLive(memo) || memo.is_deleted_elsewhere,
      pin: 0,
    }
    if (isWrittenAnew || isCopied)
      await storeMemo(context, { ...gone, content: '', ...fieldsFor([]), ...purgedAt(now) })
    else if (isLive(memo))
      await storeMemo(context, { ...gone, deleted_at: today(now), deleted_at_long: todayLong(now) })
  })
  context.tell('memo-list-updated')
}

/**
 * The service may refuse a memo because some of its attachments are gone there. Then they go here as well, and the
 * memo is sent again without them: a text must not wait for a lost picture.
 */
export async function dropGoneFiles(run: SyncRun, slug: string, refusal: Refused): Promise<void> {
  const { context } = run
  if (refusal.message.trim() !== GoneText.files) return
  const memo = await context.database.memos.where('slug').equals(slug).first()
  const ids = memo ? collectRemoteFileIds(attachmentsOf(memo)) : []
  const answer = await run.request('v1', (options) =>
    context.services.ApiClient.get('/file/', { ids }, options),
  )
  if (answer.kind !== 'done') return
  const known = filesFromService(answer.data).map(({ id }) => id)
  await run.change(async () => {
    const memo = await context.database.memos.where('slug').equals(slug).first()
    if (!memo) return
    const staying = attachmentsOf(memo).filter((file) => isPending(file) || known.includes(idOf(file)))
    await storeMemo(context, { ...memo, ...fieldsFor(staying) })
  })
  run.isOutdated = true
}
