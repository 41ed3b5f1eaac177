/**
 * Sends one change of a memo. What is sent is the memo as it is at that moment; what the answer changes is
 * changed on the memo as it is when the answer comes. Between the two the user goes on writing.
 */
import { plainFieldsOf } from '@common/memos/plainFields'
import { formatSecondsForService, getTz, todayLong } from '@common/dates'
import { isRecord, isText } from '@common/checks'
import { servicePath, type Outcome } from '@web/services'
import type { DataContext } from '../context'
import { attachmentsOf, fieldsFor, isPending, isUploadable, uniteAttachments } from '../files/fileLists'
import { announceMemos } from '../memos/announce'
import { storeAgreedMemo } from '../memos/agreedMemo'
import { addSentVersion, forgetSentVersion, setKnownVersion } from '../memos/knownVersions'
import { actionsOf, writtenFields } from '../memos/queue'
import { storeMemo } from '../memos/storeMemos'
import { isLive, type MemoAction, type MemoRecord } from '../records'
import { findOwnWork } from './merge'
import { uploadAttachments } from './uploadAttachments'
import { memoFromService } from './serverRecords'
import { pullMemo } from './pullMemos'
import { acceptGoneMemo, countRefusal, dropGoneFiles, isMemoGone, isOutdated, markSent } from './refusals'
import { storePulledMemos } from './storePulledMemos'
import type { SyncRun } from './syncRun'

const memoWith = ({ database }: DataContext, slug: string): Promise<MemoRecord | undefined> =>
  database.memos.where('slug').equals(slug).first()

/** What is written in a memo, as the service takes it. */
const bodyOf = (written: Partial<MemoAction>, now: number) => ({
  content: written.content ?? '',
  created_at: written.memo_created_at,
  ...plainFieldsOf(written),
  file_ids: written.file_ids,
  tz: getTz(now),
})

export async function pushCreate(run: SyncRun, { id, slug }: MemoAction): Promise<void> {
  const { context } = run
  const { database, services } = context
  const { ApiClient, environment } = services
  await uploadAttachments(run, slug)
  const sent = await run.change(async () => {
    const [memo, create] = [await memoWith(context, slug), await database.memo_actions.get(id!)]
    // One that may have arrived is sent also when its memo was deleted: the answer says what to delete.
    if (!memo || !create || !(isLive(memo) || create.sent_at)) {
      await database.memo_actions.delete(id!)
      return null
    }
    const sent: MemoAction = {
      ...create,
      ...(create.sent_at ? {} : writtenFields(memo)),
      created_as: create.created_as ?? environment.random.uuid(),
      sent_at: todayLong(environment.clock.now()),
    }
    await database.memo_actions.put(sent)
    return sent
  })
  if (!sent) return

  const { created_as } = sent
  const body = { ...bodyOf(sent, environment.clock.now()), created_as }
  const answer = await run.request('v2', (options) => ApiClient.callMemoWrite(null, body, options))
  if (answer.kind === 'refused') {
    await countRefusal(context, [{ id }])
    return dropGoneFiles(run, slug, answer)
  }
  const created = answer.kind === 'done' && memoFromService(answer.data, environment.clock.now())
  // Without an answer to read, the next pull tells whether the memo arrived.
  if (!created) return
  await announceMemos(context, await storePulledMemos(run, [{ ...created, created_as }], null))
}

export async function pushEdit(run: SyncRun, { id, slug }: MemoAction): Promise<void> {
  const { context } = run
  const { database, services } = context
  const { ApiClient, environment } = services
  await uploadAttachments(run, slug)
  const body = await run.change(async () => {
    const [memo, edit] = [await memoWith(context, slug), await database.memo_actions.get(id!)]
    if (!memo || !edit) {
      await database.memo_actions.delete(id!)
      return null
    }
    if (edit.awaits_files && (await isAgreed(context, memo))) {
      if (memo.files?.some(isUploadable)) return null
      // They arrived with an edit whose answer was lost, or were taken away.
      await database.memo_actions.delete(id!)
      await setKnownVersion(database, slug, null)
      return null
    }
    await addSentVersion(database, slug, memo)
    return {
      ...bodyOf(writtenFields(memo), environment.clock.now()),
      local_updated_at: timeOver(memo, edit),
      pin: memo.pin,
    }
  })
  if (!body) return announceMemos(context, [slug])

  const answer = await run.request('v2', (options) => ApiClient.callMemoWrite(slug, body, options))
  if (answer.kind === 'done') {
    const fields = isRecord(answer.data) ? answer.data : {}
    const content = isText(fields.content) ? fields.content : body.content
    const answered = { ...plainFieldsOf(body), ...fields, slug, content }
    const edited = memoFromService(answered, environment.clock.now())!
    if (!Array.isArray(fields.files)) edited.file_ids = body.file_ids
    await run.change(() => acceptEditedMemo(context, id!, edited))
    await announceMemos(context, [slug])
  } else if (answer.kind === 'refused') {
    if (isMemoGone(answer)) return acceptGoneMemo(run, slug)
    await forgetSentVersion(database, slug, body.content)
    await countRefusal(context, [{ id }])
    run.isOutdated ||= isOutdated(answer)
    await dropGoneFiles(run, slug, answer)
  }
}

/** Whether the service is known to hold all of a memo but what is not uploaded yet. */
async function isAgreed({ database }: DataContext, memo: MemoRecord): Promise<boolean> {
  const known = await database.memo_content_histories.where('slug').equals(memo.slug).toArray()
  return known.length > 0 && !findOwnWork({ local: memo, queued: [], known }).isAhead
}

/**
 * The service takes an edit only when it is dated after its own version. We date it right after the version
 * that we know, and not by the clock: when someone else was faster, the service refuses the edit instead of
 * replacing their text, and the next pull brings both together. Refusals without a newer version push on.
 */
const timeOver = ({ updated_at_long }: MemoRecord, { action_date, fail_count = 0 }: MemoAction): number =>
  (updated_at_long || action_date) + 1 + RETRY_LATER_SECONDS * fail_count

const RETRY_LATER_SECONDS = 30

async function acceptEditedMemo(context: DataContext, id: number, edited: MemoRecord): Promise<void> {
  const { database } = context
  const { slug } = edited
  const edit = (await actionsOf(context, slug)).find(({ action }) => action === 'edit')
  const isLatest = edit?.id === id
  await database.memo_actions.delete(id)
  const memo = await memoWith(context, slug)
  // Without an edit the memo was purged since, or an earlier version took the place of all that was written.
  if (!memo || !edit) return

  const { updated_at, updated_at_long } = edited
  const stored = { ...memo, updated_at, updated_at_long }
  // A newer edit has taken the place of the one that was sent.
  if (!isLatest) {
    await storeMemo(context, stored)
    return setKnownVersion(database, slug, edited)
  }
  const isPinWaiting = (await actionsOf(context, slug)).some(({ action }) => /pin$/.test(action))
  await storeAgreedMemo(context, {
    ...stored,
    ...fieldsFor(uniteAttachments(attachmentsOf(edited), attachmentsOf(memo).filter(isPending))),
    pin: isPinWaiting ? memo.pin : edited.pin,
    ...plainFieldsOf(edited),
  })
}

export async function pushCreatedAt(run: SyncRun, action: MemoAction): Promise<void> {
  const { ApiClient, environment } = run.context.services
  const created_at = formatSecondsForService(action.created_at ?? action.action_date, environment.clock.now())
  const answer = await run.request('v1', (options) =>
    ApiClient.put(servicePath`/memo/${action.slug}/created_at`, { created_at }, options),
  )
  await settle(run, action, answer)
}

export async function pushPin(run: SyncRun, action: MemoAction): Promise<void> {
  const { slug, action: kind } = action
  if (!(await markSent(run.context, [action])).length) return
  const answer = await run.request('v1', (options) =>
    run.context.services.ApiClient.post(
      servicePath`/memo/${slug}/${kind}`,
      kind === 'pin' ? { force: 1 } : {},
      options,
    ),
  )
  // A refusal means that the memo is pinned, or not pinned, already.
  const isSo = answer.kind === 'refused' && !isMemoGone(answer)
  await settle(run, action, isSo ? { ...answer, kind: 'done' } : answer)
}

export async function pushRestore(run: SyncRun, action: MemoAction): Promise<void> {
  const answer = await run.request('v1', (options) =>
    run.context.services.ApiClient.post(servicePath`/memo/${action.slug}/restore`, {}, options),
  )
  if (answer.kind !== 'refused') return settle(run, action, answer)
  const present = await pullMemo(run, action.slug)
  // Somebody else may have restored it.
  if (present && isLive(present)) await run.context.database.memo_actions.delete(action.id!)
  else await acceptGoneMemo(run, action.slug)
}

/**
 * Takes a change out of the queue once the service has done it, and reads the memo as it is now. The answer alone
 * would not do: the service's version may hold what somebody else wrote, and it counts as known only when it is
 * merged.
 */
async function settle(run: SyncRun, { id, slug }: MemoAction, answer: Outcome): Promise<void> {
  if (answer.kind === 'failed') return
  if (answer.kind === 'refused')
    return isMemoGone(answer) ? acceptGoneMemo(run, slug) : countRefusal(run.context, [{ id }])
  await run.context.database.memo_actions.delete(id!)
  await pullMemo(run, slug)
}
