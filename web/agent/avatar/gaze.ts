import { clamp, mix } from './easing'

const FOLLOW_MS = 140
/** So near the middle the eyes stop, or they would creep on for ever. */
const SETTLED = 0.005
/** Nobody sees the rest of the way. */
const ARRIVED = 0.0005

/** Where the eyes look: from -1 to 1 on each axis, a little behind the pointer. */
export class Gaze {
  x = 0
  y = 0
  /** They have arrived where they look. */
  isStill = false
  private pointer: { x: number; y: number } | null = null

  constructor(
    private readonly drawing: Element,
    private readonly onPointer: () => void,
  ) {
    window.addEventListener('pointermove', this.remember, { passive: true })
    document.documentElement.addEventListener('pointerleave', this.forget)
  }

  private readonly remember = ({ clientX, clientY }: PointerEvent): void => {
    this.pointer = { x: clientX, y: clientY }
    this.onPointer()
  }

  private readonly forget = (): void => {
    this.pointer = null
    this.onPointer()
  }

  advance(stepMs: number, isFollowing: boolean): void {
    const { pointer } = this
    const box = isFollowing && pointer ? this.drawing.getBoundingClientRect() : null
    const [x, y] =
      pointer && box?.width
        ? [side(pointer.x, box.left, box.width), side(pointer.y, box.top, box.height)]
        : [0, 0]
    this.isStill = Math.abs(this.x - x) <= ARRIVED && Math.abs(this.y - y) <= ARRIVED
    this.x = approach(this.x, x, stepMs)
    this.y = approach(this.y, y, stepMs)
  }

  stop(): void {
    window.removeEventListener('pointermove', this.remember)
    document.documentElement.removeEventListener('pointerleave', this.forget)
  }
}

const side = (at: number, start: number, length: number): number =>
  clamp((2 * (at - start)) / length - 1, -1, 1)

function approach(value: number, target: number, stepMs: number): number {
  const next = mix(value, target, Math.min(1, stepMs / FOLLOW_MS))
  return target === 0 && Math.abs(next) <= SETTLED ? 0 : next
}
