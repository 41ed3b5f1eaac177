import { plainFieldsOf } from '@common/memos/plainFields'
import { todayLong } from '@common/dates'
import type { DataContext } from '../context'
import type { Note } from '../database'
import { attachmentsOf, fileIdsFingerprint } from '../files/fileLists'
import { keepConflictCopy } from '../memos/conflictCopy'
import { isKnownContent, setKnownVersion } from '../memos/knownVersions'
import { queueAction, queueEdit, takeBack } from '../memos/queue'
import { storeMemos } from '../memos/storeMemos'
import { isLive, type MemoAction, type MemoActionKind, type MemoRecord } from '../records'
import { rowsWith } from '../rowsWith'
import { renameInPulled } from '../tags/lateNames'
import { adoptCreatedMemos } from './createdMemos'
import { mergeMemo, type Merged, type MergeInput } from './merge'
import type { SyncRun } from './syncRun'

/**
 * Merges memos from the service into the database, in one transaction with the note that says how far the
 * pull has come. Answers the slugs of those that brought something new.
 *
 * `present` names the memos that are here already, where the caller knows: looking for each takes as long as
 * storing it.
 */
export function storePulledMemos(
  run: SyncRun,
  pulled: readonly MemoRecord[],
  note: Note | null,
  present: ReadonlySet<string> | null = null,
): Promise<string[]> {
  const { context } = run
  const { memos, memo_actions, memo_content_histories, notes } = context.database
  return run.change(async () => {
    const adopted = await adoptCreatedMemos(context, pulled)
    const isPresent = (slug: string) => !present || present.has(slug) || adopted.includes(slug)
    const slugs = pulled.map(({ slug }) => slug).filter(isPresent)
    const stored = new Map((await rowsWith(memos, 'slug', slugs)).map((memo) => [memo.slug, memo]))
    const queued = stored.size ? await rowsWith(memo_actions, 'slug', stored.keys()) : []
    const known = stored.size ? await rowsWith(memo_content_histories, 'slug', stored.keys()) : []

    const changed: MemoRecord[] = []
    /** Those with a text that somebody wrote elsewhere. */
    const rewritten: MemoRecord[] = []
    for (const remote of pulled) {
      const local = stored.get(remote.slug)
      const isOfMemo = ({ slug }: { slug: string }) => slug === remote.slug
      const input = local && { local, remote, queued: queued.filter(isOfMemo), known: known.filter(isOfMemo) }
      const merged = input && mergeMemo(input)
      // Awaited only where it writes: after a hundred awaited steps in a row that neither read nor write, the
      // library loses track of the transaction, and it ends.
      if (merged && (merged.path !== 'SERVICE' || merged.isPurgeOutdated || input.known.length))
        await settleMerge(context, input, merged)
      if (input && remote.updated_at_long !== input.local.updated_at_long) {
        const reversible = input.queued.filter(({ action }) => REVERSIBLE.includes(action))
        if (reversible.length) await markOvertaken(context, reversible)
      }
      const memo = merged?.memo ?? remote
      if (!isLive(memo)) memo.is_deleted_elsewhere = !local || isLive(local) || local.is_deleted_elsewhere
      if (!local || !changesNothing(memo, local)) changed.push(memo)
      if (memo.content !== local?.content) rewritten.push(memo)
    }
    await storeMemos(context, changed)
    await renameInPulled(context, rewritten)
    if (note) await notes.put(note)
    return [...new Set([...adopted, ...changed.map(({ slug }) => slug)])]
  })
}

/** Changes that another one undoes. */
const REVERSIBLE: readonly MemoActionKind[] = ['delete', 'restore', 'pin', 'unpin']

/**
 * The service has another version than the one that these changes were made over, and may hold what they would bring.
 * Whoever undoes one of them can't just take it back any more.
 */
async function markOvertaken(
  { database, services }: DataContext,
  actions: readonly MemoAction[],
): Promise<void> {
  const sent_at = todayLong(services.environment.clock.now())
  await database.memo_actions.bulkUpdate(actions.map(({ id }) => ({ key: id!, changes: { sent_at } })))
}

/** Does all that a merge asks for, except storing the memo. */
async function settleMerge(
  context: DataContext,
  { local, remote, queued, known }: MergeInput,
  { memo, path, isAhead, needsEdit, isPurgeOutdated, copiedFiles }: Merged,
): Promise<void> {
  const { database, services } = context
  const { slug } = memo
  if (path !== 'SERVICE') services.environment.log.info(`[SYNC_CONFLICT][EDIT][PATH_${path}]`, slug)
  if (isPurgeOutdated) {
    // A purge has taken back all else that waited.
    await takeBack(context, slug, 'force_delete')
    if (isLive(remote)) await queueAction(context, 'delete', memo, { created_at: memo.created_at_long })
    return
  }
  if (path === 'CREATE_COPY') {
    const edits = queued.filter(({ action }) => action === 'edit')
    await database.memo_actions.bulkDelete(edits.map(({ id }) => id!))
    const copy = await keepConflictCopy(context, local, copiedFiles)
    if (!isLive(memo)) memo.continued_in = copy.slug
    if (needsEdit) await queueEdit(context, memo)
  } else if (remote.updated_at_long !== local.updated_at_long || !isKnownContent(known, remote.content))
    // Refusals of a change made over an older version count no more.
    await database.memo_actions.bulkPut(queued.map((action) => ({ ...action, fail_count: 0 })))
  await setKnownVersion(database, slug, isAhead || needsEdit ? remote : null)
}

/** Whether storing the memo would change nothing that anyone can see. */
function changesNothing(merged: MemoRecord, stored: MemoRecord): boolean {
  const view = (memo: MemoRecord) => [
    memo.content,
    memo.created_at_long,
    memo.updated_at_long,
    memo.deleted_at_long,
    memo.pin,
    ...Object.values(plainFieldsOf(memo)),
    fileIdsFingerprint(attachmentsOf(memo)),
    memo.files?.length,
  ]
  const after = view(merged)
  return view(stored).every((value, index) => value === after[index])
}
