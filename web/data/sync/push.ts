/**
 * Sends the queued changes, one request after another: first what goes, then memos in the order in which
 * their changes depend on each other, last the tags.
 *
 * A change leaves the queue when the service has done it, or has refused it often enough. A request that
 * failed on the way says nothing about the change, which stays as it is for the next sync.
 */
import type { MemoAction, MemoActionKind } from '../records'
import { pullMemos } from './pullMemos'
import { pushDeletes, pushForceDeletes } from './pushDeletes'
import { pushCreate, pushCreatedAt, pushEdit, pushPin, pushRestore } from './pushMemo'
import { pushTagAction } from './pushTags'
import type { SyncRun } from './syncRun'
import { queueForgottenUploads } from './uploadAttachments'

const SENDERS = {
  create: pushCreate,
  edit_created_at: pushCreatedAt,
  edit: pushEdit,
  restore: pushRestore,
  pin: pushPin,
  unpin: pushPin,
} satisfies Partial<Record<MemoActionKind, unknown>>

/** Answers how many changes were queued. */
export async function push(run: SyncRun): Promise<number> {
  const { memo_actions, tag_actions } = run.context.database
  await queueForgottenUploads(run)
  let queued = await memo_actions.toArray()
  // What is erased can't come back, so first we look again whether somebody has just written to it.
  if (queued.some(({ action }) => action === 'force_delete')) {
    await pullMemos(run)
    queued = await memo_actions.toArray()
  }
  const ofKind = (kind: MemoActionKind) => queued.filter(({ action }) => action === kind)
  await pushForceDeletes(run, ofKind('force_delete'))
  await pushDeletes(run, ofKind('delete'))
  const imported = importedAmong(queued)
  await sendInOrder(
    run,
    queued.filter((action) => !imported.has(action)),
  )
  const tags = await tag_actions.toArray()
  for (const { id } of tags) {
    const action = await tag_actions.get(id!)
    if (action) await pushTagAction(run, action)
  }
  await sendImported(run, imported, queued.at(-1)?.id ?? 0)
  return queued.length + tags.length
}

async function sendInOrder(run: SyncRun, actions: readonly MemoAction[]): Promise<void> {
  for (const kind of Object.keys(SENDERS) as (keyof typeof SENDERS)[])
    for (const { id } of actions.filter(({ action }) => action === kind)) {
      // As it is now: an edit may have replaced it, and a new memo got its slug a moment ago.
      const action = await run.context.database.memo_actions.get(id!)
      if (action) await SENDERS[kind](run, action)
    }
}

const isImported = ({ action, memo_from }: MemoAction) => action === 'create' && memo_from === 'import'

/** The creates of an import for which no other change waits. */
function importedAmong(queued: readonly MemoAction[]): Set<MemoAction> {
  const awaited = new Set(queued.filter((action) => !isImported(action)).map(({ slug }) => slug))
  return new Set(queued.filter((action) => isImported(action) && !awaited.has(action.slug)))
}

/** An import may take an hour to send. It goes last, and a memo that is written meanwhile goes in between. */
async function sendImported(run: SyncRun, imported: Iterable<MemoAction>, lastKnown: number): Promise<void> {
  for (const create of imported) {
    const since = await run.context.database.memo_actions.where('id').above(lastKnown).toArray()
    lastKnown = since.at(-1)?.id ?? lastKnown
    const written = since.filter((action) => action.action === 'create' && !isImported(action))
    await sendInOrder(run, [...written, create])
  }
}
