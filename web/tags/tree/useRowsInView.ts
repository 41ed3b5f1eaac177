import { onMounted, onScopeDispose, shallowRef, type ShallowRef } from 'vue'

/** Rows that are drawn beyond the window, so that scrolling meets no gaps. */
const SPARE_ROWS = 20
/** Fewer than these left beyond an edge, and others are drawn. */
const LEAST_SPARE_ROWS = 8
const FIRST_ROWS = 50

/**
 * Which rows of a long list stand in the window, and need to be drawn. The list may lie anywhere in whatever
 * scrolls; all its rows have one height. `around` holds what can move it: the content that scrolls.
 */
export function useRowsInView(
  list: Readonly<ShallowRef<HTMLElement | null>>,
  rowHeight: number,
  around: string,
) {
  const drawn = shallowRef({ start: 0, end: FIRST_ROWS })

  function look() {
    if (!list.value) return
    const top = list.value.getBoundingClientRect().top
    const start = Math.floor(-top / rowHeight)
    const end = Math.ceil((window.innerHeight - top) / rowHeight)
    const isEnough =
      drawn.value.start <= Math.max(0, start - LEAST_SPARE_ROWS) && drawn.value.end >= end + LEAST_SPARE_ROWS
    if (!isEnough)
      drawn.value = { start: Math.max(0, start - SPARE_ROWS), end: Math.max(0, end + SPARE_ROWS) }
  }

  const sizes = new ResizeObserver(look)
  onMounted(() => {
    const content = list.value?.closest(around)
    if (content) sizes.observe(content)
    document.addEventListener('scroll', look, { capture: true, passive: true })
    window.addEventListener('resize', look)
  })
  onScopeDispose(() => {
    sizes.disconnect()
    document.removeEventListener('scroll', look, { capture: true })
    window.removeEventListener('resize', look)
  })
  return drawn
}
