import type { WalkView } from './useWalkView'
import type { Point } from './walkLayout'

const DOUBLE_CLICK_ZOOM = 1.5
const ZOOM_PER_WHEEL = 0.003
/** A pinch on a trackpad arrives as the wheel with Ctrl. */
const ZOOM_PER_PINCH = 0.005

const isOnEmptySpace = ({ target }: Event) => !(target as Element).closest('.rw-node, .rw-bar')
const distance = (a: Point, b: Point) => Math.hypot(a.x - b.x, a.y - b.y)

function pointOf({ currentTarget, clientX, clientY }: MouseEvent): Point {
  const { left, top } = (currentTarget as Element).getBoundingClientRect()
  return { x: clientX - left, y: clientY - top }
}

/** The listeners of the walk's area: dragging pans; the wheel, two fingers and a double click zoom. */
export function walkGestures({ camera, panBy, zoomTo }: WalkView) {
  const pointers = new Map<number, Point>()
  const release = ({ pointerId }: PointerEvent) => void pointers.delete(pointerId)

  return {
    pointerdown(event: PointerEvent) {
      if (event.button !== 0 || !isOnEmptySpace(event)) return
      ;(event.currentTarget as Element).setPointerCapture(event.pointerId)
      pointers.set(event.pointerId, pointOf(event))
    },
    pointermove(event: PointerEvent) {
      const before = pointers.get(event.pointerId)
      if (!before) return
      const now = pointOf(event)
      const other = [...pointers.values()].find((point) => point !== before)
      pointers.set(event.pointerId, now)
      if (!other) return panBy(now.x - before.x, now.y - before.y)
      const middle = { x: (now.x + other.x) / 2, y: (now.y + other.y) / 2 }
      zoomTo((camera.value.scale * distance(now, other)) / (distance(before, other) || 1), middle)
    },
    pointerup: release,
    pointercancel: release,
    dblclick(event: MouseEvent) {
      if (isOnEmptySpace(event)) zoomTo(camera.value.scale * DOUBLE_CLICK_ZOOM, pointOf(event))
    },
    wheel(event: WheelEvent) {
      const isPinch = event.ctrlKey || event.metaKey
      if (!isPinch && (event.target as Element).closest('.focused .rw-body')) return
      event.preventDefault()
      zoomTo(camera.value.scale - event.deltaY * (isPinch ? ZOOM_PER_PINCH : ZOOM_PER_WHEEL), pointOf(event))
    },
  }
}
