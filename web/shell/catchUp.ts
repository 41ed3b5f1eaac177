import { DBUtil } from '@web/data'
import { sleep } from '@web/services/pacing'

const LOOK_EVERY_MS = 50

/** Behind so many changes, those of an import for instance, the end of a sync is too far away to wait for. */
const LONG_QUEUE = 20

/**
 * Syncs, for a tool that is about to go through all memos: its page may be the first that was opened. Answers whether
 * the memos of the account have been fetched to this device, now or earlier.
 */
export async function catchUp(): Promise<boolean> {
  DBUtil.sync()
  const isFarBehind = (await DBUtil.getTotalActionCount()) > LONG_QUEUE
  while (DBUtil.isSyncing && !(isFarBehind && (await DBUtil.hasFirstLoadEnded()))) await sleep(LOOK_EVERY_MS)
  return DBUtil.hasFirstLoadEnded()
}
