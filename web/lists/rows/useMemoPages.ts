/**
 * The memos of a list, read from the local database page by page.
 *
 * Those that stand first whatever the order, the pinned ones, are read apart. Pages are counted in results of the
 * query, which holds the pinned ones too, so that none is left out or read twice.
 */
import { computed, ref, shallowRef } from 'vue'
import { clamp } from '@common/numbers'
import type { MemoPage, MemoRecord } from '@web/data'
import { newestWins } from '@web/services'

const PAGE_SIZE = 20
/** Whoever has read far gets more at once, this share of what they have: the end of a long list comes near soon. */
const GROWTH = 0.2
/** A long list is read anew in pieces: thousands of memos in one answer would hold up the page. */
const PIECE_SIZE = 200

interface MemoSource {
  read(offset: number, limit: number): Promise<MemoPage>
  readPinned?(): Promise<readonly MemoRecord[]>
  /** These memos as they are now, without those that are gone. */
  readAgain?(memos: readonly MemoRecord[]): Promise<readonly MemoRecord[]>
}

/** The same memo, also after the service has given it another slug. */
export const isSameMemo = (a: MemoRecord, b: MemoRecord): boolean =>
  a.id && b.id ? a.id === b.id : a.slug === b.slug || a.slug === b.fake_slug

/** Those that are not in the list yet, each once: memos may come and go between two pages. */
function newTo(list: readonly MemoRecord[], memos: readonly MemoRecord[]): MemoRecord[] {
  const known = new Set(list.map(({ id }) => id))
  return memos.filter(({ id }) => !known.has(id) && known.add(id))
}

export function useMemoPages({ read, readPinned, readAgain }: MemoSource) {
  const pinnedMemos = shallowRef<readonly MemoRecord[]>([])
  const memos = shallowRef<readonly MemoRecord[]>([])
  const total = ref(0)
  const end = ref(false)
  const loading = ref(false)
  const loadingMore = ref(false)
  /** The last reading failed. */
  const hasFailed = ref(false)
  /** How many results of the query the list has read. */
  let offset = 0
  /**
   * New memos on top of the list that the query returns elsewhere, or not at all. They stay until another list begins. One
   * that was deleted may come back.
   */
  let keptOnTop: readonly MemoRecord[] = []
  /** Another list is on its way. */
  let begin: (() => void) | undefined
  const beginNewest = newestWins()
  let isListNewest = beginNewest()

  const isIn = (list: readonly MemoRecord[]) => (memo: MemoRecord) =>
    list.some((other) => isSameMemo(other, memo))

  /**
   * As many memos as are shown, and as many more as have come: whoever reads the last of them goes on reading.
   * A first load, which brings thousands, at most doubles the list.
   */
  async function readShown(): Promise<MemoPage> {
    const found: MemoRecord[] = []
    let wanted = Math.max(offset, PAGE_SIZE)
    for (;;) {
      const page = await read(found.length, Math.min(wanted - found.length, PIECE_SIZE))
      if (!found.length) wanted += Math.min(Math.max(0, page.total - total.value), offset)
      found.push(...page.memos)
      if (!page.memos.length || found.length >= Math.min(wanted, page.total))
        return { total: page.total, memos: found }
    }
  }

  function notePage(page: MemoPage): void {
    offset += page.memos.length
    total.value = page.total
    end.value = !page.memos.length || offset >= page.total
  }

  /**
   * Reads the list anew, as far as it is shown. With `onBegin` it reads the first page of another one, and calls
   * that as the new memos take the place of the old.
   */
  async function loadMemos(onBegin?: () => void): Promise<void> {
    const isNewest = (isListNewest = beginNewest())
    loading.value = true
    hasFailed.value = false
    begin = onBegin ?? begin
    try {
      if (begin) keptOnTop = []
      const before = keptOnTop
      const [page, pinned, stillThere] = await Promise.all([
        begin ? read(0, PAGE_SIZE) : readShown(),
        readPinned?.() ?? [],
        before.length ? readAgain!(before) : [],
      ])
      if (!isNewest()) return
      const writtenMeanwhile = keptOnTop.filter((memo) => !before.includes(memo))
      pinnedMemos.value = pinned
      memos.value = newTo(pinned, [...writtenMeanwhile, ...stillThere, ...page.memos])
      offset = 0
      notePage(page)
      begin?.()
      begin = undefined
    } catch (error) {
      console.error('The memo list could not be read', error)
      if (isNewest()) hasFailed.value = true
    } finally {
      if (isNewest()) loading.value = false
    }
  }

  async function loadMoreMemos(): Promise<void> {
    if (end.value || loading.value || loadingMore.value) return
    const isNewest = isListNewest
    loadingMore.value = true
    hasFailed.value = false
    try {
      const wanted = clamp(Math.floor(offset * GROWTH), PAGE_SIZE, PIECE_SIZE)
      const page = await read(offset, wanted)
      if (!isNewest()) return
      memos.value = [...memos.value, ...newTo([...pinnedMemos.value, ...memos.value], page.memos)]
      notePage(page)
    } catch (error) {
      console.error('More memos could not be read', error)
      if (isNewest()) hasFailed.value = true
    } finally {
      loadingMore.value = false
    }
  }

  /** `isFirst`: the query returns it there too. */
  function addOnTop(memo: MemoRecord, isFirst: boolean): void {
    const isAdded = isIn([memo])
    memos.value = [memo, ...memos.value.filter((shown) => !isAdded(shown))]
    total.value++
    if (isFirst) offset++
    else if (readAgain) keptOnTop = [memo, ...keptOnTop]
  }

  const listOf = (memo: MemoRecord) => [memos, pinnedMemos].find(({ value }) => value.some(isIn([memo])))

  /** Shows a memo as it is now, if it is in the list at all. On another day it may have another place. */
  function replace(memo: MemoRecord): void {
    const isChanged = isIn([memo])
    const list = listOf(memo)
    if (!list) return
    const isRedated = list.value.find(isChanged)!.created_at_long !== memo.created_at_long
    list.value = list.value.map((shown) => (isChanged(shown) ? memo : shown))
    if (isRedated) void loadMemos()
  }

  function remove(memo: MemoRecord): void {
    const isGone = isIn([memo])
    const list = listOf(memo)
    if (!list) return
    list.value = list.value.filter((shown) => !isGone(shown))
    total.value--
    // The next page may begin a row too early, which does no harm, but never one too late.
    offset = Math.max(0, offset - 1)
  }

  function clear(): void {
    pinnedMemos.value = memos.value = []
    offset = total.value = 0
    end.value = true
  }

  return {
    /** The pinned ones first. */
    memos: computed(() => [...pinnedMemos.value, ...memos.value]),
    pinnedMemos,
    /** Those on top may be no results of the query. */
    total: computed(() => Math.max(total.value, pinnedMemos.value.length + memos.value.length)),
    end,
    loading,
    hasFailed,
    loadMemos,
    loadMoreMemos,
    addOnTop,
    replace,
    remove,
    clear,
  }
}
