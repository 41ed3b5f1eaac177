/**
 * Sends the queued changes, one request after another: first what goes, then memos in the order in which
 * their changes depend on each other, last the tags.
 *
 * A change leaves the queue when the service has done it, or has refused it often enough. A request that
 * failed on the way says nothing about the change, which stays as it is for the next sync.
 */
import type { MemoActionKind } from '../records'
import { pullMemos } from './pullMemos'
import { pushDeletes, pushForceDeletes } from './pushDeletes'
import { pushCreate, pushCreatedAt, pushEdit, pushPin, pushRestore } from './pushMemo'
import { pushTagAction } from './pushTags'
import type { SyncRun } from './syncRun'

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
  let queued = await memo_actions.toArray()
  // What is erased can't come back, so first we look again whether somebody has just written to it.
  if (queued.some(({ action }) => action === 'force_delete')) {
    await pullMemos(run)
    queued = await memo_actions.toArray()
  }
  const ofKind = (kind: MemoActionKind) => queued.filter(({ action }) => action === kind)
  await pushForceDeletes(run, ofKind('force_delete'))
  await pushDeletes(run, ofKind('delete'))
  for (const kind of Object.keys(SENDERS) as (keyof typeof SENDERS)[])
    for (const { id } of ofKind(kind)) {
      // As it is now: an edit may have replaced it, and a new memo got its slug a moment ago.
      const action = await memo_actions.get(id!)
      if (action) await SENDERS[kind](run, action)
    }
  const tags = await tag_actions.toArray()
  for (const { id } of tags) {
    const action = await tag_actions.get(id!)
    if (action) await pushTagAction(run, action)
  }
  return queued.length + tags.length
}
