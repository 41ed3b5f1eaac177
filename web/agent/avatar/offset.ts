import type { Point } from './points'

/** How far a shape is from its rest in one frame. */
export interface Offset {
  dx: number
  dy: number
  /** In degrees. */
  rotation: number
  scaleX: number
  scaleY: number
  /** Null leaves the shape its own. */
  opacity: number | null
}

export const AT_REST: Readonly<Offset> = { dx: 0, dy: 0, rotation: 0, scaleX: 1, scaleY: 1, opacity: null }

/** Null for a shape that rests. */
export function transformOf({ dx, dy, rotation, scaleX, scaleY }: Offset, [x, y]: Point): string | null {
  if (dx === 0 && dy === 0 && rotation === 0 && scaleX === 1 && scaleY === 1) return null
  return (
    `translate(${(x + dx).toFixed(3)} ${(y + dy).toFixed(3)}) rotate(${rotation.toFixed(2)}) ` +
    `scale(${scaleX.toFixed(4)} ${scaleY.toFixed(4)}) translate(${(-x).toFixed(3)} ${(-y).toFixed(3)})`
  )
}
