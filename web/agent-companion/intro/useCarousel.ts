/*
 * Keeps the current page and the drag in progress, and derives the track's position from both. A
 * drag moves the track with the pointer and changes the page when it ends. Whatever turns a page
 * goes through `goToPage`, which ignores pages out of range. The caller has to attach
 * `dragListeners` to an element and `trackStyle` to the track.
 */
import { computed, ref } from 'vue'
import { useListener } from '@web/services'

const SWIPE_THRESHOLD = 48
/** Beyond the first and the last page the track follows this share of the way. */
const EDGE_RESISTANCE = 0.35

/** Pages side by side that are turned by dragging, by the arrow keys, or by whoever calls `goToPage`. */
export function useCarousel(totalPages: number) {
  const currentPage = ref(0)
  // Null while nobody drags.
  const drag = ref<{ pointerId: number; startX: number; deltaX: number } | null>(null)
  const canGoPrev = computed(() => currentPage.value > 0)
  const canGoNext = computed(() => currentPage.value < totalPages - 1)

  function goToPage(page: number) {
    if (page >= 0 && page < totalPages) currentPage.value = page
  }
  const goPrev = () => goToPage(currentPage.value - 1)
  const goNext = () => goToPage(currentPage.value + 1)

  const trackStyle = computed(() => {
    const delta = drag.value?.deltaX ?? 0
    const isAtEdge = delta > 0 ? !canGoPrev.value : !canGoNext.value
    // On the first page a pull of 100px to the right moves the track by 35px.
    const dragOffset = isAtEdge ? delta * EDGE_RESISTANCE : delta
    return {
      transform: `translateX(calc(${-100 * currentPage.value}% + ${dragOffset}px))`,
      transition: drag.value ? 'none' : undefined,
    }
  })

  function onPointerDown(event: PointerEvent) {
    // Of a mouse's buttons, only the main one drags.
    if (event.pointerType === 'mouse' && event.button !== 0) return
    // The capture keeps the moves coming when the pointer leaves the element.
    drag.value = { pointerId: event.pointerId, startX: event.clientX, deltaX: 0 }
    ;(event.currentTarget as Element).setPointerCapture(event.pointerId)
  }

  function onPointerMove(event: PointerEvent) {
    // Without a drag this compares with undefined, which no pointer's id equals.
    if (event.pointerId !== drag.value?.pointerId) return
    event.preventDefault()
    drag.value.deltaX = event.clientX - drag.value.startX
  }

  function endDrag(event: PointerEvent) {
    if (event.pointerId !== drag.value?.pointerId) return
    const { deltaX } = drag.value
    drag.value = null
    // Dragging left shows the next page: a `deltaX` of -60 has the sign -1, so page 1 becomes 2.
    // At 47px either way the page stays.
    if (Math.abs(deltaX) >= SWIPE_THRESHOLD) goToPage(currentPage.value - Math.sign(deltaX))
  }

  function onKeydown({ key }: KeyboardEvent) {
    if (key === 'ArrowLeft') goPrev()
    if (key === 'ArrowRight') goNext()
  }
  useListener(window, 'keydown', onKeydown)

  return {
    currentPage,
    canGoPrev,
    canGoNext,
    trackStyle,
    goToPage,
    goPrev,
    goNext,
    dragListeners: {
      pointerdown: onPointerDown,
      pointermove: onPointerMove,
      pointerup: endDrag,
      pointercancel: endDrag,
    },
  }
}
