/** What pointers, the wheel and keys mean on the map. */
import type { Spot } from '../mapModel'

/**
 * A press is a tap while it strays no more than this from its start and ends within TAP_MS.
 */
const TAP_PIXELS = 5
const TAP_MS = 500
const KEY_PIXELS = 60
/**
 * The way the map moves, not the viewer: ArrowLeft pushes the map to the right, which brings what
 * lies on the left into view.
 */
const ARROWS: Record<string, [number, number]> = {
  ArrowLeft: [1, 0],
  ArrowRight: [-1, 0],
  ArrowUp: [0, 1],
  ArrowDown: [0, -1],
}

export interface Gestures {
  pan(from: Spot, to: Spot): void
  turn(right: number, down: number): void
  zoom(factor: number, at?: Spot): void
  zoomStep(direction: 1 | -1): void
  wheel(deltaY: number, isFast: boolean, at: Spot): void
  tap(at: Spot): void
  hover(at: Spot | null): void
  /** A pointer pans. */
  dragging(): void
  /**
   * Also called for a press that ends without a pan, such as one held still for longer than
   * TAP_MS.
   */
  dragEnd(): void
}

/**
 * Turns raw events into gestures until the signal aborts. `pointers` holds the last spot of each
 * pressed pointer; `press` is set only while a single pointer may still become a tap. The
 * listeners are not passive, since wheel and keydown call preventDefault.
 */
export function listenToGestures(element: HTMLElement, gestures: Gestures, signal: AbortSignal): void {
  const pointers = new Map<number, Spot>()
  let press: (Spot & { time: number }) | null = null
  const on = <Type extends keyof HTMLElementEventMap>(
    type: Type,
    listener: (event: HTMLElementEventMap[Type]) => void,
  ) => element.addEventListener(type, listener, { signal, passive: false })
  const between = (a: Spot, b: Spot) => Math.hypot(a.x - b.x, a.y - b.y)
  function spotOf({ clientX, clientY }: MouseEvent): Spot {
    const { left, top } = element.getBoundingClientRect()
    return { x: clientX - left, y: clientY - top }
  }

  on('pointerdown', (event) => {
    if (event.button) return
    pointers.set(event.pointerId, spotOf(event))
    // A second pointer rules out a tap for the whole touch.
    press = pointers.size === 1 ? { ...spotOf(event), time: event.timeStamp } : null
    // Capture keeps a drag alive outside the element. A scripted event may have no active pointer,
    // and the call would throw for it.
    if (event.isTrusted) element.setPointerCapture(event.pointerId)
  })
  on('pointermove', (event) => {
    const [from, to] = [pointers.get(event.pointerId), spotOf(event)]
    if (!from) return gestures.hover(to)
    // The stored spot stays at the start meanwhile, so the first real move covers the whole
    // distance and the map does not lag behind.
    if (press && between(press, to) <= TAP_PIXELS) return
    press = null
    pointers.set(event.pointerId, to)
    // Compared by identity: `to` has just been stored, so whatever differs is another pointer.
    const other = [...pointers.values()].find((spot) => spot !== to)
    // Fingers that go from 100 to 150 pixels apart zoom by 1.5 around their middle. If they shared
    // one spot before, 1 stands in for the zero divisor.
    if (other)
      gestures.zoom(between(other, to) / (between(other, from) || 1), {
        x: (other.x + to.x) / 2,
        y: (other.y + to.y) / 2,
      })
    else if (event.altKey) gestures.turn(to.x - from.x, to.y - from.y)
    else if (event.shiftKey) gestures.zoom(Math.exp((from.y - to.y) * 0.006))
    else {
      gestures.dragging()
      gestures.pan(from, to)
    }
  })
  for (const type of ['pointerup', 'pointercancel'] as const)
    on(type, (event) => {
      // Nothing is deleted for a pointer whose press was not recorded, such as that of a right
      // click.
      if (!pointers.delete(event.pointerId)) return
      if (type === 'pointerup' && press && event.timeStamp - press.time <= TAP_MS) gestures.tap(spotOf(event))
      else gestures.dragEnd()
      press = null
    })
  on('pointerleave', () => gestures.hover(null))
  on('dblclick', (event) => gestures.zoom(1.5, spotOf(event)))
  on('wheel', (event) => {
    event.preventDefault()
    gestures.wheel(event.deltaY, event.ctrlKey || event.metaKey, spotOf(event))
  })
  on('keydown', (event) => {
    // Leaves shortcuts such as Ctrl and plus to the browser.
    if (event.ctrlKey || event.metaKey) return
    const arrow = ARROWS[event.key]
    const middle = { x: element.clientWidth / 2, y: element.clientHeight / 2 }
    if (arrow)
      gestures.pan(middle, { x: middle.x + arrow[0] * KEY_PIXELS, y: middle.y + arrow[1] * KEY_PIXELS })
    else if (['+', '=', '-'].includes(event.key)) gestures.zoomStep(event.key === '-' ? -1 : 1)
    else return
    // Reached only by keys that the map has used; the others keep their default action.
    event.preventDefault()
  })
}
