/**
 * The memos of a list, read from the local database page by page.
 *
 * The pinned ones stand apart, on top. Pages are counted in results of the query, pinned ones included, so that
 * none is left out or read twice.
 */
import { computed, ref, shallowRef } from 'vue'
import { applyComplexFilters, DBUtil, type MemoListQuery, type MemoRecord } from '@web/data'

const PAGE_SIZE = 20
/** A long list is read anew in pieces: thousands of memos in one answer would hold up the page. */
const PIECE_SIZE = 200

/** The same memo, also after the service has given it another slug. */
export const isSameMemo = (a: MemoRecord, b: MemoRecord): boolean =>
  a.id && b.id ? a.id === b.id : a.slug === b.slug || a.slug === b.fake_slug

export function useMemoPages(query: () => MemoListQuery, hasPinned: () => boolean) {
  const pinnedMemos = shallowRef<readonly MemoRecord[]>([])
  const memos = shallowRef<readonly MemoRecord[]>([])
  const total = ref(0)
  const end = ref(false)
  const loading = ref(false)
  const loadingMore = ref(false)
  /** How many results of the query the list has read. */
  let read = 0
  let loadMemosRequestId = 0

  const isPinnedAbove = (memo: MemoRecord) => pinnedMemos.value.some((pinned) => isSameMemo(pinned, memo))

  async function readFrom(offset: number, wanted: number): Promise<{ total: number; memos: MemoRecord[] }> {
    const found: MemoRecord[] = []
    for (;;) {
      const limit = Math.min(wanted - found.length, PIECE_SIZE)
      const page = await DBUtil.getMemos({ ...query(), offset: offset + found.length, limit })
      found.push(...page.memos)
      if (found.length >= wanted || page.memos.length < limit) return { total: page.total, memos: found }
    }
  }

  /** Reads the list anew, as far as it is shown. `fromTop` begins another one, which replaces it when it is there. */
  async function loadMemos({ fromTop = false } = {}): Promise<boolean> {
    const id = ++loadMemosRequestId
    loading.value = true
    try {
      const wanted = Math.max(fromTop ? 0 : read, PAGE_SIZE)
      const [page, pinned] = await Promise.all([
        readFrom(0, wanted),
        hasPinned() ? DBUtil.getPinnedMemos() : [],
      ])
      if (id !== loadMemosRequestId) return false
      pinnedMemos.value = pinned
      memos.value = page.memos.filter((memo) => !isPinnedAbove(memo))
      total.value = page.total
      read = page.memos.length
      end.value = read < wanted
      return true
    } catch (error) {
      console.error('The memo list could not be read', error)
      return false
    } finally {
      if (id === loadMemosRequestId) loading.value = false
    }
  }

  async function loadMoreMemos(): Promise<void> {
    if (end.value || loading.value || loadingMore.value || !read) return
    const id = loadMemosRequestId
    loadingMore.value = true
    try {
      const page = await readFrom(read, PAGE_SIZE)
      if (id !== loadMemosRequestId) return
      const isShown = (memo: MemoRecord) =>
        isPinnedAbove(memo) || memos.value.some((shown) => isSameMemo(shown, memo))
      memos.value = [...memos.value, ...page.memos.filter((memo) => !isShown(memo))]
      total.value = page.total
      read += page.memos.length
      end.value = page.memos.length < PAGE_SIZE
    } catch (error) {
      console.error('More memos could not be read', error)
    } finally {
      loadingMore.value = false
    }
  }

  /** A new memo stands first, whatever the order and the filter, until the list is read anew. */
  function addOnTop(memo: MemoRecord): void {
    memos.value = [memo, ...memos.value.filter((shown) => !isSameMemo(shown, memo))]
    const { sort } = query()
    const leads = sort?.endsWith('Desc') && applyComplexFilters([memo], query(), Date.now()).length > 0
    if (!leads) return
    read++
    total.value++
  }

  /** Shows a memo as it is now. Answers what it was before, if it is in the list at all. */
  function replace(memo: MemoRecord): MemoRecord | undefined {
    for (const list of [memos, pinnedMemos]) {
      const index = list.value.findIndex((shown) => isSameMemo(shown, memo))
      if (index >= 0) {
        const former = list.value[index]
        list.value = list.value.with(index, memo)
        return former
      }
    }
    return undefined
  }

  /** Answers how many of them were in the list. */
  function remove(gone: readonly MemoRecord[]): number {
    const isGone = (memo: MemoRecord) => gone.some((removed) => isSameMemo(memo, removed))
    const count = memos.value.length + pinnedMemos.value.length
    memos.value = memos.value.filter((memo) => !isGone(memo))
    pinnedMemos.value = pinnedMemos.value.filter((memo) => !isGone(memo))
    const removed = count - memos.value.length - pinnedMemos.value.length
    read -= removed
    total.value -= removed
    return removed
  }

  return {
    /** The pinned ones first. */
    memos: computed(() => [...pinnedMemos.value, ...memos.value]),
    total,
    end,
    loading,
    loadingMore,
    loadMemos,
    loadMoreMemos,
    addOnTop,
    replace,
    remove,
  }
}
