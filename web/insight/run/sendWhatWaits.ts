import { DBUtil } from '@web/data'

const LONGEST_SYNC_MS = 8000

/** The service reads only the memos that it has. */
export async function sendWhatWaits(): Promise<void> {
  if (!(await DBUtil.hasUnsyncedWork())) return
  await new Promise<void>((resolve) => {
    const timer = setTimeout(resolve, LONGEST_SYNC_MS)
    const end = () => resolve(clearTimeout(timer))
    DBUtil.syncWithPromise().then(end, end)
  })
}
