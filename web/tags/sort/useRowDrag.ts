import { onScopeDispose, shallowRef, type ShallowRef } from 'vue'

/** A shorter way of the pointer is a click. */
const DRAG_THRESHOLD = 4
/** So near the list's top or bottom it scrolls, the faster the further the pointer goes. */
const EDGE = 32
const SCROLL_SHARE = 0.4

/**
 * Drags a row of a list that draws only those in view. The list itself holds the pointer, since the row's element goes
 * when it is scrolled away. `y` is counted from the top of all rows.
 */
export function useRowDrag<Row>(
  scroller: Readonly<ShallowRef<HTMLElement | null>>,
  { onBegin, onDrop }: { onBegin(row: Row): void; onDrop(row: Row, y: number): void },
) {
  const drag = shallowRef<{ row: Row; y: number } | null>(null)
  let pressed: { row: Row; clientY: number } | null = null
  let pointerY = 0
  let frame = 0

  function follow(row: Row) {
    const list = scroller.value!
    drag.value = { row, y: pointerY - list.getBoundingClientRect().top + list.scrollTop }
  }
  function scrollAtEdges() {
    const list = scroller.value!
    const { top, bottom } = list.getBoundingClientRect()
    list.scrollTop +=
      SCROLL_SHARE * (Math.min(0, pointerY - top - EDGE) + Math.max(0, pointerY - bottom + EDGE))
    follow(drag.value!.row)
    frame = requestAnimationFrame(scrollAtEdges)
  }
  function cancel() {
    cancelAnimationFrame(frame)
    pressed = drag.value = null
  }
  onScopeDispose(cancel)

  return {
    drag,
    cancel,
    /** A finger scrolls the list, unless it takes the row by its handle. */
    press(event: PointerEvent, row: Row) {
      const isScrolling = event.pointerType === 'touch' && !(event.target as Element).closest('[data-handle]')
      if (event.button === 0 && !isScrolling) pressed = { row, clientY: event.clientY }
    },
    listeners: {
      pointermove(event: PointerEvent) {
        pointerY = event.clientY
        if (drag.value) return follow(drag.value.row)
        if (!pressed || Math.abs(pointerY - pressed.clientY) < DRAG_THRESHOLD) return
        scroller.value!.setPointerCapture(event.pointerId)
        onBegin(pressed.row)
        follow(pressed.row)
        frame = requestAnimationFrame(scrollAtEdges)
      },
      pointerup() {
        if (drag.value) onDrop(drag.value.row, drag.value.y)
        cancel()
      },
      pointerleave: () => void (pressed = null),
      pointercancel: cancel,
    },
  }
}
