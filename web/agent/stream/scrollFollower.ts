/**
 * Scrolls smoothly towards a place that moves while content grows.
 *
 * idle -> animating -> settling -> idle. While it settles it still follows, for a picture that loads late. It asks
 * for no frame when it is idle.
 */
import { clamp } from '@common/numbers'

interface FollowerOptions {
  getElement(): HTMLElement | null
  reducedMotion(): boolean
  /** The end by default. */
  getTarget?(element: HTMLElement): number
  requestFrame?(run: (time: number) => void): number
  cancelFrame?(frame: number): void
}

interface Run {
  start: number
  target: number
  /** Where it last put the content. */
  position: number
  startedAt?: number
  settledAt?: number
}

const DURATION_MS = 360
const SETTLE_MS = 240
const FRAME_MS = 1000 / 60
const LEAST_MOVE_PX = 0.5

export const bottomOf = ({ scrollHeight, clientHeight }: HTMLElement): number =>
  Math.max(0, scrollHeight - clientHeight)

export function createScrollFollower({
  getElement,
  reducedMotion,
  getTarget = bottomOf,
  requestFrame = (run) => requestAnimationFrame(run),
  cancelFrame = (frame) => cancelAnimationFrame(frame),
}: FollowerOptions) {
  let run: Run | null = null
  let frame = 0
  let isDisposed = false

  const targetOf = (element: HTMLElement) => clamp(getTarget(element), 0, bottomOf(element))

  function cancel(): void {
    if (run) cancelFrame(frame)
    run = null
  }

  function animate(current: Run, target: number, time: number): number {
    current.startedAt ??= time - FRAME_MS
    // The way that is left keeps its length, so that growing content makes no jump.
    if (Math.abs(target - current.target) > LEAST_MOVE_PX) current.start += target - current.target
    current.target = target
    const isThere = Math.abs(target - current.start) <= 1
    const progress = isThere ? 1 : Math.min(1, (time - current.startedAt) / DURATION_MS)
    if (progress === 1) current.settledAt = time + SETTLE_MS
    return current.start + (target - current.start) * (1 - (1 - progress) ** 3)
  }

  function onFrame(time: number): void {
    const element = getElement()
    if (!run || !element) return cancel()
    const target = targetOf(element)
    if (reducedMotion()) {
      element.scrollTop = target
      return cancel()
    }
    if (run.settledAt === undefined) element.scrollTop = run.position = animate(run, target, time)
    else if (Math.abs(target - run.position) > LEAST_MOVE_PX) {
      element.scrollTop = run.position = target
      run.settledAt = time + SETTLE_MS
    } else if (time >= run.settledAt) return cancel()
    frame = requestFrame(onFrame)
  }

  return {
    follow(): void {
      const element = getElement()
      if (run || isDisposed || !element) return
      const target = targetOf(element)
      // One screen at most is animated.
      const start = Math.max(element.scrollTop, target - element.clientHeight)
      element.scrollTop = start
      run = { start, target, position: start }
      frame = requestFrame(onFrame)
    },
    /** To the very end, at once. */
    jump(): void {
      cancel()
      const element = getElement()
      if (element && !isDisposed) element.scrollTop = bottomOf(element)
    },
    cancel,
    isFollowing: () => run !== null,
    isSettling: () => run?.settledAt !== undefined,
    trackedPosition: () => run?.position ?? null,
    dispose(): void {
      isDisposed = true
      cancel()
    },
  }
}
