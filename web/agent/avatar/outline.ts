/** Turns a stroke into the filled shape that looks the same, so that it can morph into other filled shapes. */
import {
  centroidOf,
  circleAround,
  copiesOf,
  countOf,
  diagonalOf,
  NEARLY_NOTHING,
  onCircle,
  pointAt,
  pointsFrom,
  resampled,
  withNegativeArea,
  withPositiveArea,
  type Point,
  type Points,
} from './points'

export const RING_POINTS = 96
/** Even a hidden stroke has an outline: it is where a shape grows from. */
const THINNEST = 0.06
/** A stroke within a box of this diagonal is a dot. */
const DOT_DIAGONAL = 0.05
const CAP_STEPS = 10

export interface Stroke {
  points: Points
  w: number
  isClosed: boolean
}

/** The hole runs against the outer ring, which cuts it out. An empty hole is one point, many times. */
export interface Rings {
  outer: Points
  hole: Points
}

export const solid = (outer: Points, centre = centroidOf(outer)): Rings => ({
  outer: withPositiveArea(outer),
  hole: copiesOf(centre, RING_POINTS),
})

export function outlineOf({ points, w, isClosed }: Stroke): Rings {
  const half = Math.max(w, THINNEST) / 2
  const centre = centroidOf(points)
  if (diagonalOf(points) < DOT_DIAGONAL) return solid(circleAround(centre, half, RING_POINTS), centre)
  if (!isClosed) return solid(resampled(aroundOpenStroke(points, half), RING_POINTS), centre)
  return {
    outer: withPositiveArea(resampled(movedOutwards(points, centre, half), RING_POINTS)),
    hole: withNegativeArea(resampled(movedOutwards(points, centre, -half), RING_POINTS)),
  }
}

const movedOutwards = (points: Points, [centreX, centreY]: Point, by: number): Points =>
  pointsFrom(countOf(points), (index) => {
    const [x, y] = pointAt(points, index)
    const distance = Math.hypot(x - centreX, y - centreY)
    const share = distance < NEARLY_NOTHING ? 0 : by / distance
    return [x + (x - centreX) * share, y + (y - centreY) * share]
  })

/** Along one side, around the end, back along the other side, and around the start. */
function aroundOpenStroke(points: Points, half: number): Points {
  const last = countOf(points) - 1
  const normals = normalsOf(points)
  const side = (by: number): Point[] =>
    normals.map(([normalX, normalY], index) => {
      const [x, y] = pointAt(points, index)
      return [x + by * normalX, y + by * normalY]
    })
  const [[firstX, firstY], [lastX, lastY]] = [normals[0]!, normals[last]!]
  const [wayX, wayY] = wayBetween(points, last - 1, last)
  const turn = lastX * wayY - lastY * wayX >= 0 ? Math.PI : -Math.PI
  const cap = (index: number, angle: number): Point[] =>
    Array.from({ length: CAP_STEPS - 1 }, (_, step) =>
      onCircle(pointAt(points, index), half, angle + (turn * (step + 1)) / CAP_STEPS),
    )
  const outline = [
    ...side(half),
    ...cap(last, Math.atan2(lastY, lastX)),
    ...side(-half).reverse(),
    ...cap(0, Math.atan2(-firstY, -firstX)),
  ]
  return Float64Array.from(outline.flat())
}

function wayBetween(points: Points, from: number, to: number): Point {
  const [[x, y], [toX, toY]] = [pointAt(points, from), pointAt(points, to)]
  return [toX - x, toY - y]
}

function normalsOf(points: Points): Point[] {
  const last = countOf(points) - 1
  let normal: Point = [0, -1]
  return Array.from({ length: last + 1 }, (_, index) => {
    const [x, y] = wayBetween(points, Math.max(index - 1, 0), Math.min(index + 1, last))
    const length = Math.hypot(x, y)
    if (length >= NEARLY_NOTHING) normal = [-y / length, x / length]
    return normal
  })
}
