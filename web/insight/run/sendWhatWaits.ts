import { DBUtil } from '@web/data'
import { sleep } from '@web/services/pacing'

const LONGEST_SYNC_MS = 8000
const RETRY_MS = 300

/** The service reads only the memos that it has. */
export async function sendWhatWaits(): Promise<void> {
  const end = Date.now() + LONGEST_SYNC_MS
  while (Date.now() < end && (await DBUtil.hasUnsyncedWork())) {
    const sync = DBUtil.syncWithPromise().catch(() => null)
    const outcome = await Promise.race([sync, sleep(end - Date.now()).then(() => null)])
    // One that was under way may have begun before the memo was written.
    if (outcome?.code !== 'SYNCING') return
    await sleep(RETRY_MS)
  }
}
