/** The changes of memos that wait for the service. */
import { plainFieldsOf } from '@common/memos/plainFields'
import { todayLong } from '@common/dates'
import type { DataContext } from '../context'
import { attachmentsOf, collectRemoteFileIds } from '../files/fileLists'
import { rowsWith } from '../rowsWith'
import { isLive, type MemoAction, type MemoActionKind, type MemoRecord, type TagAction } from '../records'

/** Refusals after which the service will not change its mind. */
export const MOST_REFUSALS = 5

export const actionsOf = ({ database }: DataContext, slug: string): Promise<MemoAction[]> =>
  database.memo_actions.where('slug').equals(slug).toArray()

/** Queues a change of a memo. What is sent is read from the memo when its turn comes. */
export const queueAction = (
  context: DataContext,
  action: MemoActionKind,
  memo: MemoRecord,
  details: Partial<MemoAction> = {},
): Promise<void> => queueActions(context, action, [memo], () => details)

/** Queues the same change of many memos. */
export async function queueActions(
  { database, services }: DataContext,
  action: MemoActionKind,
  memos: readonly MemoRecord[],
  detailsOf: (memo: MemoRecord) => Partial<MemoAction>,
): Promise<void> {
  const action_date = todayLong(services.environment.clock.now())
  await database.memo_actions.bulkAdd(
    memos.map((memo) => ({
      action,
      slug: memo.slug,
      content: memo.content,
      action_date,
      ...(memos.length > 1 && { is_of_many: true as const }),
      ...detailsOf(memo),
    })),
  )
}

/** All of a memo that a create or an edit carries. */
export const writtenFields = (memo: MemoRecord): Partial<MemoAction> => ({
  content: memo.content,
  file_ids: collectRemoteFileIds(attachmentsOf(memo)),
  ...plainFieldsOf(memo),
  memo_created_at: memo.created_at_long,
})

export const queueCreate = (context: DataContext, memo: MemoRecord, details: Partial<MemoAction> = {}) =>
  queueAction(context, 'create', memo, { ...writtenFields(memo), ...details })

/** Queues many new memos, dated by their own time: they were written long ago. */
export const queueCreates = (context: DataContext, memos: readonly MemoRecord[]): Promise<void> =>
  queueActions(context, 'create', memos, (memo) => ({
    action_date: memo.created_at_long,
    ...writtenFields(memo),
  }))

/** Keeps a memo marked and pushed whose text the service has, until it has the attachments as well. */
export const queueUploads = (context: DataContext, memo: MemoRecord): Promise<void> =>
  queueEdit(context, memo, undefined, { awaits_files: true })

/** Queues edits of many memos that have no edit queued. */
export const queueFirstEdits = (context: DataContext, memos: readonly MemoRecord[]): Promise<void> =>
  queueActions(context, 'edit', memos, writtenFields)

/** A new memo has one create, which says what will be sent. One that is under way says what was. */
export async function keepCreate(context: DataContext, memo: MemoRecord): Promise<void> {
  const create = (await actionsOf(context, memo.slug)).find(({ action }) => action === 'create')
  // Without one the service refused the memo earlier, and what is written now deserves another try.
  if (!create) await queueCreate(context, memo)
  else if (!create.sent_at) {
    const { id: _id, is_of_many: _isOfMany, ...own } = create
    await context.database.memo_actions.delete(create.id!)
    await context.database.memo_actions.add({ ...own, ...writtenFields(memo) })
  }
}

/** The last creation time that was chosen is the one that counts. */
export async function queueCreatedAt(context: DataContext, memo: MemoRecord): Promise<void> {
  await takeBack(context, memo.slug, 'edit_created_at')
  await queueAction(context, 'edit_created_at', memo, { created_at: memo.created_at_long })
}

/** One edit carries all that was written since the last sync, so it replaces those before it. */
export async function queueEdit(
  context: DataContext,
  memo: MemoRecord,
  pin?: number,
  details: Partial<MemoAction> = {},
): Promise<void> {
  const edits = (await actionsOf(context, memo.slug)).filter(({ action }) => action === 'edit')
  await context.database.memo_actions.bulkDelete(edits.map(({ id }) => id!))
  const chosenPin = pin ?? edits.at(-1)?.pin
  const isOnline = !context.state.isOffline && edits.every(({ is_online }) => is_online)
  await queueAction(context, 'edit', memo, {
    ...writtenFields(memo),
    ...(chosenPin === undefined ? {} : { pin: chosenPin }),
    ...(isOnline && { is_online: true }),
    ...details,
  })
}

/**
 * What to add to an action that undoes one of these kinds. Where the service may have got the first, nobody knows what
 * it holds: then the second can't just be taken back either, and counts as sent.
 */
export async function afterUncertain(
  { database }: DataContext,
  slugs: readonly string[],
  ...kinds: MemoActionKind[]
): Promise<(memo: Pick<MemoRecord, 'slug'>) => Partial<MemoAction>> {
  const waiting = await rowsWith(database.memo_actions, 'slug', slugs)
  const sent = waiting.filter(({ action, sent_at }) => sent_at && kinds.includes(action))
  const times = new Map(sent.map(({ slug, sent_at }) => [slug, sent_at]))
  return ({ slug }) => (times.has(slug) ? { sent_at: times.get(slug) } : {})
}

/**
 * Takes queued changes back. Answers true when the service can't have any of them, so that all is as if they
 * had never been made; a change that was under way may have arrived, and its opposite must follow it.
 */
export const takeBack = async (
  context: DataContext,
  slug: string,
  ...kinds: MemoActionKind[]
): Promise<boolean> => (await takeAllBack(context, [slug], ...kinds)).has(slug)

/** `takeBack` for many memos. Answers the slugs of those for which it would be true. */
export async function takeAllBack(
  { database }: DataContext,
  slugs: readonly string[],
  ...kinds: MemoActionKind[]
): Promise<Set<string>> {
  const waiting = await rowsWith(database.memo_actions, 'slug', slugs)
  const actions = waiting.filter(({ action }) => kinds.includes(action))
  await database.memo_actions.bulkDelete(actions.map(({ id }) => id!))
  const taken = new Set(actions.map(({ slug }) => slug))
  for (const { slug, sent_at } of actions) if (sent_at) taken.delete(slug)
  return taken
}

/** All changes that wait, those of tags first. */
export async function getPendingActions({ database }: DataContext): Promise<(TagAction | MemoAction)[]> {
  return [...(await database.tag_actions.toArray()), ...(await database.memo_actions.toArray())]
}

export async function getTotalActionCount({ database }: DataContext): Promise<number> {
  return (await database.memo_actions.count()) + (await database.tag_actions.count())
}

/** Whether anything is only on this device: changes that wait, and texts that the service has refused for good. */
export async function hasUnsyncedWork(context: DataContext): Promise<boolean> {
  const { memos, memo_content_histories } = context.database
  if ((await getTotalActionCount(context)) || (await memo_content_histories.count())) return true
  return (await memos.where('slug').startsWith('local_').filter(isLive).count()) > 0
}
