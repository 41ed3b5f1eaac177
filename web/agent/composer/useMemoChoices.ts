/** The memos that are offered for the word behind an "@", and which of them is marked. */
import { onScopeDispose, ref, shallowRef } from 'vue'
import { DBUtil, isLocalSlug, type MemoRecord } from '@web/data'
import { debounce, newestWins } from '@web/services'
import { memoContentToText } from '../text/useMemoLabels'

export interface MemoChoice {
  slug: string
  preview: string
  displayDate: string
}

const MOST_CHOICES = 10
const SEARCH_PAUSE_MS = 160

/** The agent cannot read a memo that the service does not have yet. */
const canBeLinked = ({ slug, content }: MemoRecord) => slug && content && !isLocalSlug(slug)

const choiceOf = ({ slug, content, created_at }: MemoRecord): MemoChoice => ({
  slug,
  preview: memoContentToText(content),
  displayDate: created_at.slice(0, 10),
})

export function useMemoChoices() {
  const memoChoices = shallowRef<MemoChoice[]>([])
  const memoSearchLoading = ref(false)
  /** Counts on while the choices are being looked for, so that no arrow key is lost. */
  const moves = ref(0)
  const beginSearch = newestWins()
  /** Stands in on a device that has not got the account's memos yet. */
  let newestOfService: Promise<MemoRecord[]> | undefined

  async function find(query: string): Promise<MemoChoice[]> {
    const { memos } = await (query ? DBUtil.queryMemosWithString(query) : DBUtil.getNewMemoList())
    const local = memos.filter(canBeLinked).slice(0, MOST_CHOICES)
    if (local.length > 0) return local.map(choiceOf)
    return (await (newestOfService ??= DBUtil.getLatestUpdatedDesc()))
      .filter(canBeLinked)
      .map(choiceOf)
      .filter(({ preview }) => preview.toLowerCase().includes(query.toLowerCase()))
      .slice(0, MOST_CHOICES)
  }

  const loadSoon = debounce(async (query: string, isNewest: () => boolean) => {
    const found = await find(query).catch(() => [])
    if (!isNewest()) return
    memoChoices.value = found
    memoSearchLoading.value = false
  }, SEARCH_PAUSE_MS)

  /** Null ends the search. */
  function search(query: string | null): void {
    const isNewest = beginSearch()
    memoChoices.value = []
    moves.value = 0
    memoSearchLoading.value = query !== null
    if (query === null) loadSoon.cancel()
    else loadSoon(query.trim(), isNewest)
  }
  onScopeDispose(() => search(null))

  return {
    memoChoices,
    memoSearchLoading,
    search,
    move: (by: number) => void (moves.value += by),
    selectedIndex() {
      const { length } = memoChoices.value
      return length && ((moves.value % length) + length) % length
    },
  }
}
