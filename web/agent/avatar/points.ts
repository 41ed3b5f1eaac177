/** Plain geometry on flat lists of points: x0, y0, x1, y1, … A ring is a list whose end joins its start. */
import { mix } from './easing'

export type Points = Float64Array
export type Point = readonly [x: number, y: number]

/** Lengths and areas below this are nothing. */
export const NEARLY_NOTHING = 0.000001

export const countOf = (points: Points): number => points.length / 2

export const pointAt = (points: Points, index: number): Point => [points[2 * index]!, points[2 * index + 1]!]

export function pointsFrom(count: number, pointOf: (index: number) => Point): Points {
  const points = new Float64Array(2 * count)
  for (let index = 0; index < count; index++) points.set(pointOf(index), 2 * index)
  return points
}

export const copiesOf = (point: Point, count: number): Points => pointsFrom(count, () => point)

export const onCircle = ([x, y]: Point, radius: number, angle: number): Point => [
  x + radius * Math.cos(angle),
  y + radius * Math.sin(angle),
]

export const circleAround = (centre: Point, radius: number, count: number): Points =>
  pointsFrom(count, (index) => onCircle(centre, radius, (2 * Math.PI * index) / count))

export const between = (from: Point, to: Point, share: number): Point => [
  mix(from[0], to[0], share),
  mix(from[1], to[1], share),
]

/**
 * Sums the cross products of neighbouring points, with the last joined to the first by the
 * remainder. The sign tells the direction: points from `circleAround`, whose angle grows, give a
 * positive area. For (0,0), (1,0), (1,1), (0,1) the sum is 2 and the area 1.
 */
export function signedArea(ring: Points): number {
  let sum = 0
  for (let at = 0; at < ring.length; at += 2) {
    const next = (at + 2) % ring.length
    sum += ring[at]! * ring[next + 1]! - ring[next]! * ring[at + 1]!
  }
  return sum / 2
}

/**
 * The mean of the points, not of the area, so crowded points pull it towards them. An empty list
 * gives NaN.
 */
export function centroidOf(points: Points): Point {
  let [x, y] = [0, 0]
  for (let at = 0; at < points.length; at += 2) {
    x += points[at]!
    y += points[at + 1]!
  }
  return [x / countOf(points), y / countOf(points)]
}

/** Of the box around the points. */
export function diagonalOf(points: Points): number {
  let [left, top, right, bottom] = [Infinity, Infinity, -Infinity, -Infinity]
  for (let at = 0; at < points.length; at += 2) {
    left = Math.min(left, points[at]!)
    right = Math.max(right, points[at]!)
    top = Math.min(top, points[at + 1]!)
    bottom = Math.max(bottom, points[at + 1]!)
  }
  return Math.hypot(right - left, bottom - top)
}

export const reversed = (points: Points): Points =>
  pointsFrom(countOf(points), (index) => pointAt(points, countOf(points) - 1 - index))

const rotated = (ring: Points, shift: number): Points =>
  pointsFrom(countOf(ring), (index) => pointAt(ring, (index + shift) % countOf(ring)))

/**
 * A ring that already runs the right way is returned itself, not a copy, so writing into the
 * result may change the argument.
 */
export const withPositiveArea = (ring: Points): Points => (signedArea(ring) < 0 ? reversed(ring) : ring)
export const withNegativeArea = (ring: Points): Points => (signedArea(ring) > 0 ? reversed(ring) : ring)

/** The sum of squared distances, point by point. Adding ends once it has reached `enough`. */
export function distanceOf(points: Points, other: Points, shift = 0, enough = Infinity): number {
  let sum = 0
  for (let at = 0; at < points.length && sum < enough; at += 2) {
    // Only `points` is shifted, and wraps around; `other` is read in order. Both need the same
    // number of points, or the sum becomes NaN.
    const own = (at + 2 * shift) % points.length
    sum += (points[own]! - other[at]!) ** 2 + (points[own + 1]! - other[at + 1]!) ** 2
  }
  return sum
}

/** The same ring, begun where its points have the shortest way to those of the other. */
export function alignedWith(ring: Points, other: Points): Points {
  // Tries every start, so the work can grow with the square of the count. Passing `least` ends a
  // sum as soon as it can no longer win, and on a tie the smallest shift stays.
  let [bestShift, least] = [0, Infinity]
  for (let shift = 0; shift < countOf(ring); shift++) {
    const distance = distanceOf(ring, other, shift, least)
    if (distance < least) [bestShift, least] = [shift, distance]
  }
  return rotated(ring, bestShift)
}

/** So many points along a ring, equally far apart. */
export function resampled(ring: Points, count: number): Points {
  // The remainder leads from the last point back to the first, so the closing edge is measured
  // too.
  const corner = (index: number): Point => pointAt(ring, index % countOf(ring))
  const lengths = [0]
  for (let index = 0; index < countOf(ring); index++) {
    const [[x, y], [nextX, nextY]] = [corner(index), corner(index + 1)]
    lengths.push(lengths[index]! + Math.hypot(nextX - x, nextY - y))
  }
  const total = lengths.at(-1)!
  // Without any length there is no edge to divide by, so the one point is repeated.
  if (total < NEARLY_NOTHING) return copiesOf(corner(0), count)
  let segment = 0
  return pointsFrom(count, (index) => {
    const wanted = (total * index) / count
    // `wanted` only grows, so `segment` never has to go back. The `<=` also steps over edges of no
    // length, which keeps `end - start` above 0. On a square of side 1 with 8 points, index 2
    // wants 1, moves on to the second edge and lands on its corner with share 0.
    while (lengths[segment + 1]! <= wanted) segment++
    const [start, end] = [lengths[segment]!, lengths[segment + 1]!]
    return between(corner(segment), corner(segment + 1), (wanted - start) / (end - start))
  })
}

/** Frames pass a list of their own to write into, and so allocate none. */
export function mixPoints(
  from: Points,
  to: Points,
  share: number,
  into: Points = new Float64Array(from.length),
): Points {
  // The length of `into` sets the loop, so it must match both lists: a longer one would be filled
  // up with NaN.
  for (let at = 0; at < into.length; at++) into[at] = mix(from[at]!, to[at]!, share)
  return into
}

export function pathOf(points: Points, isClosed: boolean): string {
  let path = ''
  for (let at = 0; at < points.length; at += 2)
    path += `${at === 0 ? 'M' : 'L'}${points[at]!.toFixed(2)} ${points[at + 1]!.toFixed(2)}`
  return isClosed ? `${path}Z` : path
}
