/** The memos of an export, whatever its form: newest first, and a page at a time. */
import { formatSecondsToDateString } from '@common/dates'
import { DBUtil, getMemoEditTimeLong, type MemoRecord } from '@web/data'
import { environment } from '@web/services'
import { wait } from '@web/services/timers'
import { attachmentOf, type Attachment } from './attachments'
import { untilCancelled } from './exportRun'
import { periodsOf } from './periods'
import type { MemoExportRequest } from './requests'

const PAGE_SIZE = 500
/** Listing all memos at once would take seconds among very many, in which no progress could be shown. */
const LISTED_AT_ONCE = 2000
const SYNC_LOOK_MS = 200

export interface ExportedMemo extends Pick<MemoRecord, 'slug' | 'content' | 'tags' | 'created_at_long'> {
  /** "YYYY-MM-DD HH:mm:ss" */
  created_at: string
  edited_at_long: number
  attachments: Attachment[]
}

export interface MemoSource {
  total: number
  isFirstSyncOpen: boolean
  pages(): AsyncGenerator<ExportedMemo[]>
}

function exported(memo: MemoRecord): ExportedMemo {
  const { slug, content, tags, created_at_long, files } = memo
  return {
    slug,
    content,
    tags,
    created_at_long,
    created_at: formatSecondsToDateString(created_at_long, 0),
    edited_at_long: getMemoEditTimeLong(memo, 0),
    attachments: (files ?? []).map(attachmentOf),
  }
}

/** Gives an unfinished first sync its chance, and answers whether it has come to its end. */
async function finishFirstSync(signal: AbortSignal): Promise<boolean> {
  if (await DBUtil.hasFirstLoadEnded()) return true
  if (!DBUtil.isSyncing) DBUtil.sync()
  while (DBUtil.isSyncing && !(await DBUtil.hasFirstLoadEnded()))
    await untilCancelled(wait(environment.clock, SYNC_LOOK_MS), signal)
  return DBUtil.hasFirstLoadEnded()
}

/** How many memos are asked for, and the queries that list their keys, one after the other. */
async function listingOf(
  request: MemoExportRequest,
): Promise<{ total: number; lists: (() => Promise<number[]>)[] }> {
  if (request) {
    const ids = await DBUtil.getMemoIds(request)
    return { total: ids.length, lists: [async () => ids] }
  }
  const { stats, memoCount } = await DBUtil.getStats()
  const lists = periodsOf(stats, LISTED_AT_ONCE).map(
    ([from, before]) =>
      () =>
        DBUtil.getMemoIdsCreatedIn(from, before),
  )
  return { total: memoCount, lists }
}

export async function openMemoSource(request: MemoExportRequest, signal: AbortSignal): Promise<MemoSource> {
  const isFirstSyncOpen = !(request && 'slugs' in request) && !(await finishFirstSync(signal))
  const { total, lists } = await untilCancelled(listingOf(request), signal)
  const listed = new Set<number>()

  /** Those that no list has named before. Answers how many they were. */
  async function* read(ids: Promise<number[]>) {
    const wanted = (await untilCancelled(ids, signal)).filter((id) => !listed.has(id))
    for (const id of wanted) listed.add(id)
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
    total,
    isFirstSyncOpen,
    async *pages() {
      let count = 0
      for (const list of lists) count += yield* read(list())
      // Some may have changed meanwhile: deleted, given another date, or stored under another key by a sync.
      if (count !== total) yield* read(DBUtil.getMemoIds(request))
    },
  }
}
