import type { DataContext } from '../context'
import { prepareMemos } from '../preparation'
import type { MemoRecord } from '../records'
import { announceMemos } from './announce'
import { actionsOf } from './queue'

/** How long a change may take to reach the service before its memo is marked as not synced. */
const SYNC_EXPECTED_MS = 3000

/** The last step of every write by the user: starts a sync, shows the memo everywhere and answers it. */
export async function afterWrite(
  context: DataContext,
  memo: MemoRecord,
  ignoreSync: boolean,
): Promise<MemoRecord> {
  if (!ignoreSync) context.requestSync()
  const { isOffline } = context.state
  if (!isOffline) checkMemoSyncStatusDelayed(context, memo)
  // It is stored. Who heard of a failure would write it once more.
  await prepareMemos(context, [memo]).catch((error) =>
    context.services.environment.log.warn('A new text is shown without its links', error),
  )
  // It is on its way, and marked only if that takes too long.
  memo.is_show_cloud = isOffline
  context.tell('memo-updated', memo)
  return memo
}

/** Tells whoever shows the memo if its change still waits after a while. */
function checkMemoSyncStatusDelayed(
  context: DataContext,
  { id }: MemoRecord,
  delay = SYNC_EXPECTED_MS,
): void {
  const { clock, log } = context.services.environment
  const check = async () => {
    // By its key: the slug changes when the service gets the memo.
    const memo = await context.database.memos.get(id!)
    if (memo && (await actionsOf(context, memo.slug)).length) await announceMemos(context, [memo.slug])
  }
  clock.setTimeout(() => void check().catch((error) => log.warn('Sync state unknown', error)), delay)
}
