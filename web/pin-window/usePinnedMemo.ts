/**
 * The memo of a pinned window, as the database has it now. All windows share that database and hear of each write,
 * so an edit, a deletion and the slug that the service gives arrive without the host, and without a connection.
 */
import { ref, shallowRef, watch } from 'vue'
import { GoneText } from '@common/service/answer'
import { DBUtil, isLocalSlug, memoFromService, type MemoRecord } from '@web/data'
import { ApiClient, environment, newestWins, servicePath, useBusEvents } from '@web/services'

type Lookup =
  | { kind: 'stored' | 'fetched'; memo: MemoRecord }
  /** The service says that there is no such memo. */
  | { kind: 'gone' }
  /** Nobody could be asked. */
  | { kind: 'unknown' }

async function lookUp(slug: string, asksService: boolean): Promise<Lookup> {
  const stored = await DBUtil.getMemo(slug)
  const memo = stored ?? (await DBUtil.getMemoByFakeSlug(slug))
  if (memo) return { kind: 'stored', memo }
  if (stored === null || !asksService) return { kind: 'unknown' }
  if (isLocalSlug(slug)) return { kind: 'gone' }
  const answer = await ApiClient.get(servicePath`/memo/${slug}`, {}, { silent: true })
  if (answer.kind === 'refused' && answer.message === GoneText.memo) return { kind: 'gone' }
  const fetched = answer.kind === 'done' && memoFromService(answer.data, environment.clock.now())
  return fetched ? { kind: 'fetched', memo: fetched } : { kind: 'unknown' }
}

/** Most writes are about other memos: the card is not drawn anew for them. */
const faceOf = (memo: MemoRecord | undefined): string =>
  JSON.stringify([
    memo?.slug,
    memo?.content,
    memo?.created_at,
    memo?.deleted_at_long,
    memo?.is_show_cloud,
    memo?.files?.map(({ id, url }) => [id, url]),
  ])

/** `slug` is null while the window waits for a memo. */
export function usePinnedMemo(slug: () => string | null) {
  const memo = shallowRef<MemoRecord>()
  const status = ref<Lookup['kind'] | 'loading'>('loading')
  const begin = newestWins()

  async function loadMemo(asksService = true): Promise<void> {
    const wanted = slug()
    if (wanted === null) return
    const isNewest = begin()
    const found = await lookUp(wanted, asksService)
    if (!isNewest() || (found.kind === 'unknown' && memo.value)) return
    if ('memo' in found && faceOf(found.memo) !== faceOf(memo.value)) memo.value = found.memo
    status.value = found.kind
  }

  // A memo that only the service has is not asked for again with every write here.
  const reload = () => void loadMemo(status.value !== 'fetched')
  watch(slug, () => loadMemo(), { immediate: true })
  useBusEvents({ 'memo-list-updated': reload, 'action-count-updated': reload })

  return { memo, status, loadMemo }
}
