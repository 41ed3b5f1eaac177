/**
 * Brings what changed on the service since the last pull. The service lists changes by their time, so we
 * remember how far we have read. That place is stored together with the page that led to it: a page is
 * either here and counted as read, or neither.
 *
 * The first load reads everything in the same way, page by page, and can be interrupted at any of them.
 */
import { getTz } from '@common/dates'
import { isRecord } from '@common/checks'
import { RequestError, servicePath, type Outcome } from '@web/services'
import type { DataContext } from '../context'
import type { Note } from '../database'
import { announceMemos } from '../memos/announce'
import type { MemoRecord } from '../records'
import { MEMO_CURSOR, readCursor, rewound, type Cursor } from './cursors'
import { memoFromService } from './serverRecords'
import { storePulledMemos } from './storePulledMemos'
import type { SyncRun } from './syncRun'

export const PAGE_SIZE = 200

/** Between two pages it lets others have a turn: there may be hundreds. */
export async function pullMemos(run: SyncRun, betweenPages?: () => Promise<void>): Promise<void> {
  const { context } = run
  const { state, services } = context
  const { ApiClient, environment } = services
  state.isPulling = true
  const reached = await readCursor(context, MEMO_CURSOR)
  state.isInit = !!reached.isFirstLoad
  let present = state.isInit ? await listFewSlugs(context) : null

  async function store(memos: readonly MemoRecord[], note: Note | null): Promise<string[]> {
    const changed = await storePulledMemos(run, memos, note, present).catch((error: Error) => {
      // One of them has come on another way since they were listed.
      if (!present || !/^(Constraint|Bulk)Error$/.test(error.name)) throw error
      present = null
      return storePulledMemos(run, memos, note)
    })
    for (const { slug } of memos) present?.add(slug)
    run.updateMemoNum += changed.length
    return changed
  }

  async function storePage(memos: readonly MemoRecord[], cursor: Cursor): Promise<void> {
    const changed = await store(memos, { key: MEMO_CURSOR, value: cursor })
    if (!changed.length) return
    if (!state.isInit) await announceMemos(context, changed)
    if (run.notifiesLists) context.tell(state.isInit ? 'update-user-memo-state' : 'memo-list-updated')
  }

  // The next page travels while this one is stored. Pages are stored one after another all the same.
  let storing: Promise<void> = Promise.resolve()
  const storeNext = async (step: () => Promise<void>) => {
    await storing
    storing = step()
    // A failure is heard when somebody waits for the page.
    storing.catch(() => {})
  }
  let isLong = false
  try {
    if (state.isInit && reached.time === 0) {
      const newest = (await fetchNewest(run)).map((memo) => ({ ...memo, is_first_screen_data: 1 as const }))
      await storeNext(async () => {
        await store(newest, null)
        context.tell('memo-list-updated')
      })
    }
    for (let { time, last } = rewound(context, reached); ;) {
      const now = environment.clock.now()
      const answer = await run.request('v1', (options) =>
        ApiClient.get(
          '/memo/updated/',
          {
            limit: PAGE_SIZE,
            latest_updated_at: String(time),
            ...(last === null ? {} : { latest_slug: last }),
            tz: getTz(now),
          },
          options,
        ),
      )
      const page = listOf(answer)
      const memos = page.map((entry) => memoFromService(entry, now)).filter((memo) => memo !== null)
      const isLastPage = page.length < PAGE_SIZE
      const end = memos.at(-1)
      if (end) ({ updated_at_long: time = time, slug: last } = end)
      const isFirstLoad = state.isInit && !isLastPage
      const cursor: Cursor = { time: Math.max(time, reached.time), last, isFirstLoad }
      await storeNext(() => storePage(memos, cursor))
      if (isLastPage || !end) break
      if (!isLong && !state.isInit) {
        // Hundreds of pages may follow, and what somebody has just written elsewhere stands on the last.
        const newest = await fetchNewest(run)
        await storeNext(async () => {
          const changed = await store(newest, null)
          await announceMemos(context, changed)
          if (changed.length) context.tell('memo-list-updated')
        })
      }
      isLong = true
      await betweenPages?.()
    }
  } finally {
    await storing
  }
  state.isInit = false
  state.isPulling = false
}

const FEW = 2000

/** The slugs of all memos here. Null when there are too many to list: then each is looked for when it comes. */
async function listFewSlugs({ database }: DataContext): Promise<Set<string> | null> {
  const memos = await database.memos.limit(FEW).toArray()
  return memos.length < FEW ? new Set(memos.map(({ slug }) => slug)) : null
}

/** Brings one memo up to date at once. Answers it as the service has it, if it does. */
export async function pullMemo(run: SyncRun, slug: string): Promise<MemoRecord | null> {
  const { ApiClient, environment } = run.context.services
  const now = environment.clock.now()
  const answer = await run.request('v1', (options) =>
    ApiClient.get(servicePath`/memo/${slug}`, { tz: getTz(now) }, options),
  )
  const memo = answer.kind === 'done' ? memoFromService(answer.data, now) : null
  if (!memo) return null
  await announceMemos(run.context, await storePulledMemos(run, [memo], null))
  return memo
}

/** The memos that changed last, so that there is something to show at once. */
async function fetchNewest(run: SyncRun): Promise<MemoRecord[]> {
  const { ApiClient, environment } = run.context.services
  const now = environment.clock.now()
  const answer = await run.request('v1', (options) =>
    ApiClient.get('/memo/latest_updated_desc', { tz: getTz(now) }, options),
  )
  // Only a convenience: the pages that follow hold the same memos.
  if (answer.kind !== 'done') return []
  return listOf(answer)
    .map((entry) => memoFromService(entry, now))
    .filter((memo) => memo !== null)
}

/** The records of an answer; throws what the service or the connection said instead. */
export function listOf(answer: Outcome): Record<string, unknown>[] {
  if (answer.kind !== 'done') throw new RequestError(answer)
  return Array.isArray(answer.data) ? answer.data.filter(isRecord) : []
}
