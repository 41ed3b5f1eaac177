import { computed, onScopeDispose, watch } from 'vue'
import { isLive } from '@web/data'
import { useKeptRows } from '@web/kit'
import { memoKey, useHeldMemos } from '@web/memo'
import { useBusEvents, useListener } from '@web/services'
import { useDailyReviewStore } from './dailyReview'

/** For a view of the day's review: the set follows edits and deletions, and leaving sends the position. */
export function useReviewSession() {
  const review = useDailyReviewStore()
  review.leaveEnd()
  useBusEvents({
    'memo-updated': (memo) => (isLive(memo) ? review.updateMemo(memo) : review.deleteDailyReview(memo.slug)),
    'memo-deleted': ({ slug }) => review.deleteDailyReview(slug),
  })
  useHeldMemos(() => review.reviewMemoList.map(({ slug }) => slug))
  onScopeDispose(review.syncProgress)
  return review
}

/**
 * The cards of the set, and the position in it. The card in which somebody writes stays the current one, also when
 * another device has deleted its memo, or when another set arrives.
 */
export function useReviewCards() {
  const review = useDailyReviewStore()
  const { rows: memos, written, drawnKey } = useKeptRows(() => review.reviewMemoList, memoKey)
  const placeOf = (list: typeof memos.value, key: unknown) => list.findIndex((memo) => memoKey(memo) === key)
  const edited = computed(() => [...written.value][0])
  // The review goes on from there. It counts as a move, so that no late answer leads it elsewhere.
  watch(edited, (key, before) =>
    review.moveTo(placeOf(review.reviewMemoList, key ?? before) + 1 || review.progress),
  )
  return {
    memos,
    drawnKey,
    isEditing: computed(() => written.value.size > 0),
    position: computed(() => placeOf(memos.value, edited.value) + 1 || review.progress),
  }
}

/** Calls back with -1 or 1 for the arrow keys, unless they belong to what has the focus. */
export function useArrowKeys(isWanted: (target: Element) => boolean, step: (by: number) => void): void {
  function handleKeydown(event: KeyboardEvent) {
    const { key, target, altKey, ctrlKey, metaKey, defaultPrevented } = event
    const by = { ArrowLeft: -1, ArrowRight: 1 }[key]
    if (!by || altKey || ctrlKey || metaKey || defaultPrevented || !(target instanceof HTMLElement)) return
    if (target.isContentEditable || target.matches('input, textarea') || !isWanted(target)) return
    event.preventDefault()
    step(by)
  }
  useListener(document, 'keydown', handleKeydown)
}
