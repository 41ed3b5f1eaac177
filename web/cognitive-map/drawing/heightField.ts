/** Raises a smooth land from the contour bands. */
import { boundsOf, type CognitiveMapModel, type Spot } from '../mapModel'

export const CELLS = 160
/** The highest band against the width of the land. */
const STEEPNESS = 0.15

export function heightFieldOf({ contours, pts, maxLevel }: CognitiveMapModel) {
  const bounds = boundsOf([...pts, ...contours.flatMap(({ points }) => points)])
  const span = Math.max(bounds.width, bounds.height)
  const cell = (span * 1.12) / CELLS
  // The margin, at least 6% of the span on every side, is about 8.6 cells. The smoothing below
  // spreads land by 4 cells at most, so the rim stays at 0 and nothing leaks from the end of one
  // row into the next.
  const [left, top] = [bounds.left - span * 0.06, bounds.top - span * 0.06]
  const bandHeight = (span * STEEPNESS) / (maxLevel + 1)

  // Each row is walked from the left: crossing a line of a band leads into that band, or out of it again.
  let heights = new Float32Array(CELLS * CELLS)
  for (let row = 0; row < CELLS; row++) {
    const y = top + row * cell
    const crossings: { x: number; band: number }[] = []
    for (const { points, band } of contours)
      points.forEach((to, at) => {
        const from = points.at(at - 1)!
        if (from.y > y !== to.y > y)
          crossings.push({ band, x: from.x + ((to.x - from.x) * (y - from.y)) / (to.y - from.y) })
      })
    const inside = new Set<number>()
    for (const { x, band } of crossings.sort((a, b) => a.x - b.x)) {
      if (!inside.delete(band)) inside.add(band)
      // Fills up to the end of the row, and the next crossing overwrites its part. With a
      // bandHeight of 3, a row that enters two nested bands reads 0, 3, 6, then 3 and 0 as it
      // leaves them.
      heights.fill(inside.size * bandHeight, row * CELLS + Math.ceil((x - left) / cell), (row + 1) * CELLS)
    }
  }
  for (let pass = 0; pass < 8; pass++) {
    const stride = pass % 2 ? CELLS : 1
    // The result goes to a new array, so a cell is averaged with neighbours from before this pass,
    // not with half-smoothed ones.
    heights = heights.map((own, at, all) => (own + (all[at - stride] ?? 0) + (all[at + stride] ?? 0)) / 3)
  }

  function heightAt({ x, y }: Spot): number {
    const [column, row] = [(x - left) / cell, (y - top) / cell]
    const corner = Math.floor(row) * CELLS + Math.floor(column)
    const along = (at: number) =>
      (heights[at] ?? 0) * (1 - (column % 1)) + (heights[at + 1] ?? 0) * (column % 1)
    return along(corner) * (1 - (row % 1)) + along(corner + CELLS) * (row % 1)
  }
  return {
    left,
    top,
    cell,
    span,
    heights,
    bandHeight,
    heightAt,
    // Halfway up the step at the line: between ground at 3 and at 6, the line lies at 4.5.
    ringHeight: (band: number) => (band + 0.5) * bandHeight,
  }
}

export type HeightField = ReturnType<typeof heightFieldOf>
