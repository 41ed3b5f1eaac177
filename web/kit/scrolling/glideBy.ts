/**
 * Moves what scrolls as the wheel does, and stops as soon as the user takes over. The browser's own smooth scrolling
 * goes to a fixed place: a long list that corrects the heights of its rows meanwhile would end it halfway.
 */
import { prefersReducedMotion } from '@web/services'

/** After this time a third of the way is left. */
const PACE_MS = 70
/** A held key runs no further ahead than this share of what is seen, so that the way ends with the key. */
const MOST_AHEAD = 1.5
/** Of the way to the beginning or the end, so many screens are seen. */
const SCREENS_TO_EDGE = 2
/** A list that grows as its end comes near has this much time to do so. */
const GROWTH_MS = 300

interface Way {
  scroller: Element
  /** Infinite on the way to the beginning or the end, wherever that will be. */
  left: number
}
let way: Way | undefined
let frame = 0
let lastStep = 0
let lastMove = 0

const restBelow = ({ scrollHeight, clientHeight, scrollTop }: Element) =>
  scrollHeight - clientHeight - scrollTop

function stop() {
  cancelAnimationFrame(frame)
  way = undefined
}

function go(now: number) {
  const { scroller, left } = way!
  const possible = left < 0 ? Math.max(left, -scroller.scrollTop) : Math.min(left, restBelow(scroller))
  const isMoving = Math.abs(possible) >= 1
  const mayGrow = left === Infinity && now - lastMove < GROWTH_MS
  if (!scroller.isConnected || !(isMoving || mayGrow)) return stop()
  if (isMoving) {
    const share = prefersReducedMotion() ? 1 : 1 - Math.exp((lastStep - now) / PACE_MS)
    const step = Math.sign(possible) * Math.ceil(Math.abs(possible) * share)
    scroller.scrollTop += step
    way!.left -= step
    lastMove = now
  }
  lastStep = now
  frame = requestAnimationFrame(go)
}

function begin(next: Way) {
  if (!way) {
    for (const type of ['wheel', 'pointerdown']) addEventListener(type, stop, { once: true, capture: true })
    lastStep = lastMove = performance.now()
    frame = requestAnimationFrame(go)
  }
  way = next
}

/** Each further call adds to the way. */
export function glideBy(scroller: Element, distance: number, isKeyHeld = false): void {
  const isSameWay = way?.scroller === scroller && Number.isFinite(way.left) && way.left * distance > 0
  const left = (isSameWay ? way!.left : 0) + distance
  const most = isKeyHeld ? Math.max(MOST_AHEAD * scroller.clientHeight, Math.abs(distance)) : Infinity
  begin({ scroller, left: Math.sign(left) * Math.min(Math.abs(left), most) })
}

export function glideToEdge(scroller: Element, edge: 'start' | 'end'): void {
  const seen = SCREENS_TO_EDGE * scroller.clientHeight
  if (edge === 'start') scroller.scrollTop = Math.min(scroller.scrollTop, seen)
  else scroller.scrollTop += Math.max(0, restBelow(scroller) - seen)
  begin({ scroller, left: edge === 'start' ? -Infinity : Infinity })
}
