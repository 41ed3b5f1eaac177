import { DBUtil } from '@web/data'
import { useSnackbar } from '@web/kit'
import { sleep } from '@web/services/pacing'

/** Most work is done before anybody needs to know that it takes time. */
const NOTICE_DELAY_MS = 300
const SYNC_POLL_MS = 100

/** Says that something takes a while, once it does. */
export async function tellWhile<Result>(message: string, work: Promise<Result>): Promise<Result> {
  const { show, hide } = useSnackbar()
  let notice = ''
  const timer = setTimeout(() => (notice = show({ message, duration: 0 })), NOTICE_DELAY_MS)
  try {
    return await work
  } finally {
    clearTimeout(timer)
    hide(notice)
  }
}

/** Tags cannot change while a sync brings memos. Most are done in a moment; false when this one goes on and on. */
export async function whenSyncRests(patience = 10_000): Promise<boolean> {
  for (let waited = 0; DBUtil.isPulling && waited < patience; waited += SYNC_POLL_MS)
    await sleep(SYNC_POLL_MS)
  return !DBUtil.isPulling
}
