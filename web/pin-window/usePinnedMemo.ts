/**
 * The memo of a pinned window, as the database has it now. All windows share that database and hear of each write,
 * so an edit, a deletion and the slug that the service gives arrive without the host, and without a connection.
 */
import { ref, shallowRef, watch } from 'vue'
import { GoneText } from '@common/service/answer'
import { getTz } from '@common/dates'
import { DBUtil, isLive, isLocalSlug, memoFromService, type MemoRecord } from '@web/data'
import { ApiClient, environment, newestWins, servicePath, useBusEvents } from '@web/services'

type Lookup =
  | { kind: 'stored'; memo: MemoRecord }
  /** The service says that there is no such memo. */
  | { kind: 'gone' }
  /** Nobody could be asked. */
  | { kind: 'unknown' }

async function lookUp(slug: string): Promise<Lookup> {
  const stored = await DBUtil.getMemo(slug)
  const memo = stored ?? (await DBUtil.getMemoByFakeSlug(slug))
  // Another device deleted it before it heard of what was written here.
  if (memo && !isLive(memo) && memo.continued_in) return lookUp(memo.continued_in)
  if (memo) return { kind: 'stored', memo }
  if (stored === null) return { kind: 'unknown' }
  if (isLocalSlug(slug)) return { kind: 'gone' }
  const now = environment.clock.now()
  const answer = await ApiClient.get(servicePath`/memo/${slug}`, { tz: getTz(now) }, { silent: true })
  if (answer.kind === 'refused' && answer.message === GoneText.memo) return { kind: 'gone' }
  const fetched = answer.kind === 'done' && memoFromService(answer.data, now)
  const [brought] = fetched ? await DBUtil.bringMemos([fetched]) : []
  return brought ? { kind: 'stored', memo: brought } : { kind: 'unknown' }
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

  async function loadMemo(): Promise<void> {
    const wanted = slug()
    if (wanted === null) return
    const isNewest = begin()
    const found = await lookUp(wanted)
    if (!isNewest() || (found.kind === 'unknown' && memo.value)) return
    if ('memo' in found && faceOf(found.memo) !== faceOf(memo.value)) memo.value = found.memo
    status.value = found.kind
  }

  const reload = () => void loadMemo()
  watch(slug, () => loadMemo(), { immediate: true })
  useBusEvents({ 'memo-list-updated': reload, 'action-count-updated': reload })

  return { memo, status, loadMemo }
}
