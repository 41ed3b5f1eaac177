/**
 * The memory as the service has it, and which view that means:
 *
 *     loading -> form -> generating -> generated -> form (to make it anew)
 *
 * Every status comes through one poller or from the start request, and whatever the user does stops the poller
 * first. So no late answer brings back a view that has been left.
 */
import { onScopeDispose, reactive, ref, shallowRef, watch } from 'vue'
import { isText } from '@common/checks'
import type { MemoryColdstartRequest, MemoryColdstartStatus, MemoryDocs, MemoryItem } from '@common/memory'
import { ApiClient, createPoller, newestWins } from '@web/services'
import { isAiEnabled } from '@web/shell/ai'
import { phaseOf } from './progress'

const COLDSTART_PATH = '/memories/coldstart'
const POLL_MS = 2500
const PAGE_SIZE = 100

export type SavedDocument = 'saved' | 'failed' | 'overtaken'

/** All of them, or those that came before a failure. Null when none came. */
async function fetchMemoriesList(isWanted: () => boolean): Promise<MemoryItem[] | null> {
  const fragments: MemoryItem[] = []
  for (let page = 1; isWanted(); page++) {
    const outcome = await ApiClient.get<{ memories?: MemoryItem[] } | null>('/memories', {
      page,
      page_size: PAGE_SIZE,
    })
    if (outcome.kind !== 'done') return page > 1 ? fragments : null
    const memories = outcome.data?.memories ?? []
    fragments.push(...memories)
    if (memories.length < PAGE_SIZE) break
  }
  return fragments
}

export function useColdstart() {
  const view = ref<'loading' | 'form' | 'generating' | 'generated'>('loading')
  const status = shallowRef<MemoryColdstartStatus>({})
  const docs = reactive<MemoryDocs>({ user_md: '', memory_md: '' })
  const fragments = shallowRef<MemoryItem[]>([])
  /** The service could not be asked: it may well have a memory, though the form shows. */
  const isUnknown = ref(false)
  const beginWork = newestWins()
  let force = false

  async function loadFragments() {
    const isNewest = beginWork()
    const list = await fetchMemoriesList(isNewest)
    if (list && isNewest()) fragments.value = list
  }

  function applyColdstartData(answer: MemoryColdstartStatus | null) {
    isUnknown.value = false
    const { memo_count, memory_count } = status.value
    const next = { ...answer, status: answer?.status || 'none' }
    status.value = {
      ...next,
      memo_count: next.memo_count ?? memo_count,
      memory_count: next.memory_count ?? memory_count,
    }
    if (next.status === 'completed') {
      Object.assign(docs, { user_md: next.user_md ?? '', memory_md: next.memory_md ?? '' })
      view.value = 'generated'
      void loadFragments()
    } else if (phaseOf(next) >= 0) view.value = 'generating'
    else if (next.status === 'none' || next.status === 'failed') view.value = 'form'
  }

  const poller = createPoller({
    intervalMs: POLL_MS,
    ask: () => ApiClient.get<MemoryColdstartStatus | null>(COLDSTART_PATH, {}, { silent: 'failures' }),
    take(outcome) {
      if (outcome.kind === 'done') applyColdstartData(outcome.data)
      else isUnknown.value = view.value === 'loading'
      if (view.value === 'loading') view.value = 'form'
      if (view.value !== 'generating') poller.stop()
    },
  })

  function stopWork() {
    poller.stop()
    return beginWork()
  }
  onScopeDispose(stopWork)

  /** The service tells nothing of the memory while AI is switched off. */
  function refreshColdstartState() {
    stopWork()
    isUnknown.value = false
    view.value = isAiEnabled() ? 'loading' : 'form'
    if (isAiEnabled()) poller.start()
  }
  watch(isAiEnabled, refreshColdstartState, { immediate: true })

  async function startGenerate(range: Omit<MemoryColdstartRequest, 'force'>) {
    if (view.value !== 'form' || !isAiEnabled()) return
    const isNewest = stopWork()
    status.value = { status: 'pending' }
    view.value = 'generating'
    const outcome = await ApiClient.post<MemoryColdstartStatus | null>(COLDSTART_PATH, { force, ...range })
    if (!isNewest()) return
    if (outcome.kind !== 'done') return void (view.value = 'form')
    force = false
    applyColdstartData(outcome.data)
    if (view.value === 'generating') poller.start({ waitsFirst: true })
  }

  /** Nothing is sent yet: the finished memory stays the service's until the user starts. */
  function showForm() {
    stopWork()
    force = true
    view.value = 'form'
  }

  /** "overtaken": it was changed elsewhere since the edit began. `docs` has the newer text then, and nothing is sent. */
  async function saveDocument(field: keyof MemoryDocs, text: string): Promise<SavedDocument> {
    const current = await ApiClient.get<MemoryColdstartStatus | null>(COLDSTART_PATH, {}, { silent: true })
    const stored = current.kind === 'done' && current.data?.status === 'completed' && current.data[field]
    if (isText(stored) && stored !== docs[field] && stored !== text) {
      docs[field] = stored
      return 'overtaken'
    }
    const outcome = await ApiClient.put<Partial<MemoryDocs> | null>('/memories/docs', { [field]: text })
    if (outcome.kind !== 'done') return 'failed'
    docs[field] = text
    docs.user_md = outcome.data?.user_md ?? docs.user_md
    docs.memory_md = outcome.data?.memory_md ?? docs.memory_md
    return 'saved'
  }

  return {
    view,
    status,
    docs,
    fragments,
    isUnknown,
    refreshColdstartState,
    startGenerate,
    showForm,
    saveDocument,
  }
}
