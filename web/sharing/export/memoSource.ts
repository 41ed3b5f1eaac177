/** The memos of an export, whatever its form: newest first, and a page at a time. */
import { formatSecondsToDateString } from '@common/dates'
import { DBUtil, type MemoRecord } from '@web/data'
import { environment } from '@web/services'
import { wait } from '@web/services/timers'
import { attachmentOf, type Attachment } from './attachments'
import { untilCancelled } from './exportRun'
import type { MemoExportRequest } from './requests'

const PAGE_SIZE = 500
const SYNC_LOOK_MS = 200

export interface ExportedMemo extends Pick<MemoRecord, 'content' | 'tags'> {
  /** "YYYY-MM-DD HH:mm:ss" */
  created_at: string
  attachments: Attachment[]
}

export interface MemoSource {
  total: number
  isFirstSyncOpen: boolean
  pages(): AsyncGenerator<ExportedMemo[]>
}

const exported = ({ content, tags, created_at_long, files }: MemoRecord): ExportedMemo => ({
  content,
  tags,
  created_at: formatSecondsToDateString(created_at_long, 0),
  attachments: (files ?? []).map(attachmentOf),
})

/** Gives an unfinished first sync its chance, and answers whether it has come to its end. */
async function finishFirstSync(signal: AbortSignal): Promise<boolean> {
  if (await DBUtil.hasFirstLoadEnded()) return true
  if (!DBUtil.isSyncing) DBUtil.sync()
  while (DBUtil.isSyncing && !(await DBUtil.hasFirstLoadEnded()))
    await untilCancelled(wait(environment.clock, SYNC_LOOK_MS), signal)
  return DBUtil.hasFirstLoadEnded()
}

export async function openMemoSource(request: MemoExportRequest, signal: AbortSignal): Promise<MemoSource> {
  const isFirstSyncOpen = !(request && 'slugs' in request) && !(await finishFirstSync(signal))
  const listIds = () => untilCancelled(DBUtil.getMemoIds(request), signal)
  const ids = await listIds()

  async function* read(wanted: readonly number[]) {
    const pageAt = (start: number) => DBUtil.getMemosByIds(wanted.slice(start, start + PAGE_SIZE))
    let count = 0
    for (let start = 0, next = pageAt(0); start < wanted.length; start += PAGE_SIZE) {
      const memos = await untilCancelled(next, signal)
      // The next page is read while this one is written. A failure is heard when its turn comes.
      next = pageAt(start + PAGE_SIZE)
      next.catch(() => undefined)
      count += memos.length
      yield memos.map(exported)
    }
    return count
  }

  return {
    total: ids.length,
    isFirstSyncOpen,
    async *pages() {
      if ((yield* read(ids)) === ids.length) return
      // Some have gone meanwhile: deleted, or stored under another key by a sync.
      const known = new Set(ids)
      yield* read((await listIds()).filter((id) => !known.has(id)))
    },
  }
}
