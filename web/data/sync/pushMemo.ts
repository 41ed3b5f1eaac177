/**
 * Sends one change of a memo. What is sent is the memo as it is at that moment; what the answer changes is
 * changed on the memo as it is when the answer comes. Between the two the user goes on writing.
 */
import { batchesOf } from '@common/batches'
import { plainFieldsOf } from '@common/memos/plainFields'
import { ServiceCode } from '@common/service/answer'
import { formatSecondsForService, getTz, todayLong } from '@common/dates'
import { isRecord, isText } from '@common/checks'
import { servicePath, type Outcome, type Refused } from '@web/services'
import type { DataContext } from '../context'
import { attachmentsOf, fieldsFor, isPending, isUploadable, uniteAttachments } from '../files/fileLists'
import { announceMemos } from '../memos/announce'
import { storeAgreedMemos } from '../memos/agreedMemo'
import { addSentVersions, forgetSentVersion, setKnownVersion } from '../memos/knownVersions'
import { writtenFields } from '../memos/queue'
import { storeMemo } from '../memos/storeMemos'
import { isLive, type MemoAction, type MemoRecord } from '../records'
import { rowsWith } from '../rowsWith'
import { findOwnWork } from './merge'
import type { Waiting } from './pushQueue'
import { memoFromService } from './serverRecords'
import { pullMemo } from './pullMemos'
import { acceptGoneMemo, countRefusal, dropGoneFiles, isMemoGone, isOutdated, markSent } from './refusals'
import { storePulledMemos } from './storePulledMemos'
import type { SyncRun } from './syncRun'

/** What is written in a memo, as the service takes it. */
const bodyOf = (written: Partial<MemoAction>, now: number) => ({
  content: written.content ?? '',
  created_at: written.memo_created_at,
  ...plainFieldsOf(written),
  file_ids: written.file_ids,
  tz: getTz(now),
})

/** Sends memos, together where the service takes several. Answers what became of each. */
async function writeMemos(
  run: SyncRun,
  memos: readonly ({ slug?: string } & ReturnType<typeof bodyOf>)[],
): Promise<Outcome[]> {
  const { ApiClient } = run.context.services
  const together =
    memos.length > 1
      ? await run.request('v2', (options) => ApiClient.callMemoBatchWrite(memos, options))
      : null
  const answers = together?.kind === 'done' && Array.isArray(together.data) ? together.data : []
  const outcomes: Outcome[] = []
  for (const [index, { slug = null, ...memo }] of memos.entries()) {
    const answer: unknown = answers[index]
    outcomes.push(
      isRecord(answer) && answer.code === ServiceCode.ok
        ? { kind: 'done', data: answer.data, message: '' }
        : // Who is refused, or not answered, is asked once more alone: that answer counts, and its user may hear of it.
          await run.request('v2', (options) => ApiClient.callMemoWrite(slug, memo, options)),
    )
  }
  return outcomes
}

/** The changes as they are now, each with its memo, if there is one. */
async function readWaiting({ database }: DataContext, waiting: readonly Waiting[]) {
  const actions = (await database.memo_actions.bulkGet(waiting.map(({ id }) => id))).filter((row) => !!row)
  const memos = await rowsWith(
    database.memos,
    'slug',
    actions.map(({ slug }) => slug),
  )
  const bySlug = new Map(memos.map((memo) => [memo.slug, memo]))
  return actions.map((action) => ({ action, memo: bySlug.get(action.slug) }))
}

/** To store what became of a new memo takes long, and what somebody writes meanwhile waits until it is stored. */
const STORED_AT_ONCE = 10

export async function pushCreates(run: SyncRun, waiting: readonly Waiting[]): Promise<void> {
  const { context } = run
  const { environment } = context.services
  const sent = await run.change(async () => {
    const { memo_actions } = context.database
    const creates = await readWaiting(context, waiting)
    // One that may have arrived is sent also when its memo was deleted: the answer says what to delete.
    const isWanted = ({ action, memo }: (typeof creates)[0]) => memo && (isLive(memo) || action.sent_at)
    const unwanted = creates.filter((create) => !isWanted(create))
    await memo_actions.bulkDelete(unwanted.map(({ action }) => action.id!))
    const sent = creates.filter(isWanted).map(({ action, memo }) => ({
      ...action,
      ...(action.sent_at ? {} : writtenFields(memo!)),
      // With its name here: an import asks the service's memos what they were called before.
      created_as: action.created_as ?? `${environment.random.uuid()}_${action.slug}`,
      sent_at: todayLong(environment.clock.now()),
    }))
    await memo_actions.bulkPut(sent)
    return sent
  })
  if (!sent.length) return

  const bodies = sent.map((create) => ({
    ...bodyOf(create, environment.clock.now()),
    created_as: create.created_as,
  }))
  const created: MemoRecord[] = []
  for (const [index, answer] of (await writeMemos(run, bodies)).entries()) {
    const { id, slug, created_as } = sent[index]!
    if (answer.kind === 'refused') {
      await countRefusal(context, [{ id }])
      await dropGoneFiles(run, slug, answer)
    }
    const memo = answer.kind === 'done' && memoFromService(answer.data, environment.clock.now())
    // Without an answer to read, the next pull tells whether the memo arrived.
    if (memo) created.push({ ...memo, created_as })
  }
  for (const part of batchesOf(created, STORED_AT_ONCE))
    await announceMemos(context, await storePulledMemos(run, part, null))
}

export async function pushEdits(run: SyncRun, waiting: readonly Waiting[]): Promise<void> {
  const { context } = run
  const { database, services } = context
  const { clock } = services.environment
  const sent = await run.change(async () => {
    const edits = await readWaiting(context, waiting)
    await database.memo_actions.bulkDelete(edits.filter(({ memo }) => !memo).map(({ action }) => action.id!))
    const sent: { id: number; memo: MemoRecord; body: ReturnType<typeof bodyOf> & { slug: string } }[] = []
    for (const { action, memo } of edits) {
      if (!memo || (action.awaits_files && (await areOnlyFilesMissing(context, action, memo)))) continue
      const body = {
        ...bodyOf(writtenFields(memo), clock.now()),
        slug: memo.slug,
        local_updated_at: timeOver(memo, action),
        // A pin that waits by itself may still be taken back.
        ...(action.pin !== undefined && { pin: memo.pin }),
      }
      sent.push({ id: action.id!, memo, body })
    }
    await addSentVersions(
      database,
      sent.map(({ memo }) => memo),
    )
    return sent
  })

  const edited: AnsweredEdit[] = []
  const answers = sent.length
    ? await writeMemos(
        run,
        sent.map(({ body }) => body),
      )
    : []
  for (const [index, answer] of answers.entries()) {
    const { id, body } = sent[index]!
    const { slug } = body
    if (answer.kind === 'done') {
      const fields = isRecord(answer.data) ? answer.data : {}
      const content = isText(fields.content) ? fields.content : body.content
      const memo = memoFromService({ ...plainFieldsOf(body), ...fields, slug, content }, clock.now())!
      if (!Array.isArray(fields.files)) memo.file_ids = body.file_ids
      edited.push({ id, memo })
    } else if (answer.kind === 'refused') await acceptRefusedEdit(run, sent[index]!, answer)
  }
  if (edited.length) await run.change(() => acceptEditedMemos(context, edited))
  await announceMemos(
    context,
    waiting.map(({ slug }) => slug),
  )
}

async function acceptRefusedEdit(
  run: SyncRun,
  { id, body: { slug, content } }: { id: number; body: { slug: string; content: string } },
  refusal: Refused,
): Promise<void> {
  const { context } = run
  if (isMemoGone(refusal)) return acceptGoneMemo(run, slug)
  await forgetSentVersion(context.database, slug, content)
  await countRefusal(context, [{ id }])
  run.isOutdated ||= isOutdated(refusal)
  await dropGoneFiles(run, slug, refusal)
}

/** Whether an edit has nothing to bring but attachments that are not uploaded yet. One that has nothing left to bring goes. */
async function areOnlyFilesMissing(
  context: DataContext,
  { id, slug }: MemoAction,
  memo: MemoRecord,
): Promise<boolean> {
  if (!(await isAgreed(context, memo))) return false
  if (!memo.files?.some(isUploadable)) {
    // They arrived with an edit whose answer was lost, or were taken away.
    await context.database.memo_actions.delete(id!)
    await setKnownVersion(context.database, slug, null)
  }
  return true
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

interface AnsweredEdit {
  /** The key of the edit that was sent. */
  id: number
  /** The memo as the service has it since. */
  memo: MemoRecord
}

async function acceptEditedMemos(context: DataContext, answered: readonly AnsweredEdit[]): Promise<void> {
  const { database } = context
  const slugs = answered.map(({ memo }) => memo.slug)
  const queued = await rowsWith(database.memo_actions, 'slug', slugs)
  const memos = new Map((await rowsWith(database.memos, 'slug', slugs)).map((memo) => [memo.slug, memo]))
  await database.memo_actions.bulkDelete(answered.map(({ id }) => id))
  const agreed: MemoRecord[] = []
  for (const { id, memo: edited } of answered) {
    const { slug, updated_at, updated_at_long } = edited
    const waiting = queued.filter((action) => action.slug === slug)
    const edit = waiting.find(({ action }) => action === 'edit')
    const memo = memos.get(slug)
    // Without an edit the memo was purged since, or an earlier version took the place of all that was written.
    if (!memo || !edit) continue
    const stored = { ...memo, updated_at, updated_at_long }
    // A newer edit has taken the place of the one that was sent.
    if (edit.id !== id) {
      await storeMemo(context, stored)
      await setKnownVersion(database, slug, edited)
      continue
    }
    agreed.push({
      ...stored,
      ...fieldsFor(uniteAttachments(attachmentsOf(edited), attachmentsOf(memo).filter(isPending))),
      pin: waiting.some(({ action }) => /pin$/.test(action)) ? memo.pin : edited.pin,
      ...plainFieldsOf(edited),
    })
  }
  await storeAgreedMemos(context, agreed)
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
  if (!(await markSent(run.context, [action])).length) return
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
