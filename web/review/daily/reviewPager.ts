/** Turns presses and the wheel into flips, one at a time. */

export const FLIP_ANIMATION_DURATION = 400
/** So far the wheel must turn for one flip. */
const SWIPE_THRESHOLD = 80
/** Events of the wheel that come closer than this are one gesture. */
const GESTURE_GAP_MS = 150

type Wheel = Pick<WheelEvent, 'deltaX' | 'deltaY' | 'shiftKey' | 'timeStamp' | 'preventDefault'>

/** `move` goes so many cards on, or back, and answers whether it could. */
export function createReviewPager(move: (by: number) => boolean) {
  let flipping: ReturnType<typeof setTimeout> | undefined
  /** One further flip waits for the running one; more are ignored. */
  let pendingFlip = 0

  function flip(by: number) {
    if (flipping) pendingFlip ||= by
    else if (move(by))
      flipping = setTimeout(() => {
        const next = pendingFlip
        stop()
        if (next) flip(next)
      }, FLIP_ANIMATION_DURATION)
  }

  function stop() {
    clearTimeout(flipping)
    flipping = undefined
    pendingFlip = 0
  }

  let gesture = { distance: 0, flipped: 0, at: -Infinity }

  /** A gesture flips once, however long it is. Turning round within it flips back. */
  function handleWheel(event: Wheel) {
    const { deltaX, deltaY, shiftKey } = event
    const isHorizontal = Math.abs(deltaX) > Math.max(Math.abs(deltaY), 2)
    if (!isHorizontal && !shiftKey) return
    event.preventDefault()
    // The client's web view says 0 once the computer has slept.
    const at = event.timeStamp || performance.now()
    if (at - gesture.at >= GESTURE_GAP_MS) gesture = { distance: 0, flipped: 0, at }
    gesture.at = at
    const delta = isHorizontal ? deltaX : deltaY
    if (flipping || Math.sign(delta) === gesture.flipped) return
    gesture.distance += delta
    if (Math.abs(gesture.distance) < SWIPE_THRESHOLD) return
    gesture = { distance: 0, flipped: Math.sign(gesture.distance), at }
    flip(gesture.flipped)
  }

  return {
    flip,
    handleWheel,
    stop,
    /** Goes straight to a card, in place of whatever waits. */
    jump(by: number) {
      stop()
      flip(by)
    },
  }
}
