import { onScopeDispose, type Ref, watch } from 'vue'
import { isLive } from '@web/data'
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
  onScopeDispose(review.syncProgress)
  return review
}

/** Keeps `isEditing` true to the current card. Answers the listener for the card's "memo-editing". */
export function useCardEditing(isEditing: Ref<boolean>): (isOn: boolean) => void {
  const review = useDailyReviewStore()
  // Another set, or a deletion on another device, takes the card away. Its text waits as a draft.
  watch(
    () => review.reviewMemoList[review.progress - 1]?.slug,
    () => (isEditing.value = false),
  )
  return (isOn) => {
    isEditing.value = isOn
    // Counts as a move, so that no late answer slides the card away under the user's hands.
    if (isOn) review.moveTo(review.progress)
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
