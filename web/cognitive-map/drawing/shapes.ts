/*
 * Small helpers for drawing on a 2D canvas, shared by the layers of the map. The trace functions
 * only build a path and leave stroke or fill to the caller, while those that draw save the context
 * and restore it afterwards. Colours and gradients are returned as values for the caller to set.
 */
import type { Spot } from '../mapModel'

type Context = CanvasRenderingContext2D
export const MAP_FONT = '-apple-system, "PingFang SC", "Noto Sans CJK SC", sans-serif'
export const PEAK_ICON = 'M8 3l4 8 5-5 5 15H2z'

export function drawPeakIcon(context: Context, { x, y }: Spot, size: number, colour: string): void {
  context.save()
  // The path is drawn in a square of 24 units. Moving back by half the size before scaling centres
  // it: a size of 12 shifts it by 6 pixels and halves it.
  context.translate(x - size / 2, y - size / 2)
  context.scale(size / 24, size / 24)
  context.fillStyle = colour
  context.fill(new Path2D(PEAK_ICON))
  context.restore()
}

export function traceLoop(context: Context, loop: (Spot | null)[]): void {
  context.beginPath()
  // Spots without a projection are left out and their neighbours joined directly. The first lineTo
  // of an empty path only sets the start.
  for (const spot of loop) if (spot) context.lineTo(spot.x, spot.y)
  context.closePath()
}

export function traceCircle(context: Context, { x, y }: Spot, radius: number): void {
  context.beginPath()
  context.arc(x, y, radius, 0, 2 * Math.PI)
}

/**
 * Begins no path, so that many crosses can be gathered into one stroke; the caller has to begin
 * it.
 */
export function traceCross(context: Context, x: number, y: number, arm: number): void {
  context.moveTo(x - arm, y)
  context.lineTo(x + arm, y)
  context.moveTo(x, y - arm)
  context.lineTo(x, y + arm)
}

/** For debugging. */
export function drawOrigin(
  context: Context,
  { x, y }: Spot,
  colour: string,
  label: string,
  below: number,
): void {
  context.save()
  // The opacity is set because the dots of the plain ground leave theirs behind.
  Object.assign(context, {
    globalAlpha: 1,
    strokeStyle: colour,
    fillStyle: colour,
    lineWidth: 2,
    textAlign: 'left',
  })
  context.font = 'bold 12px ui-monospace, Menlo, monospace'
  traceCircle(context, { x, y }, 4)
  traceCross(context, x, y, 18)
  for (const side of [10, 20]) context.rect(x - side / 2, y - side / 2, side, side)
  context.stroke()
  context.fillText(label, x + 14, y + below)
  context.restore()
}

export function verticalGradient(
  context: Context,
  top: number,
  height: number,
  from: string,
  to: string,
): CanvasGradient {
  const gradient = context.createLinearGradient(0, top, 0, top + height)
  gradient.addColorStop(0, from)
  gradient.addColorStop(1, to)
  return gradient
}

export function withAlpha(colour: string, alpha: number): string {
  const digits = /^#([\da-f]{3}|[\da-f]{6})$/i.exec(colour)?.[1]
  if (!digits) return colour
  // Doubles each digit of the short form: #abc becomes aabbcc, thus 170, 187, 204. Colours in
  // another notation were returned above unchanged, without the alpha.
  const pairs = (digits.length === 3 ? digits.replace(/./g, '$&$&') : digits).match(/../g)!
  return `rgba(${pairs.map((pair) => parseInt(pair, 16)).join(', ')}, ${alpha})`
}
