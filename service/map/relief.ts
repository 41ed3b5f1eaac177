/** The land that the dots raise: its contour lines, its summits, and the dots on the slopes of each. */
import { clamp } from '@common/numbers'
import type { SentContour } from '@common/service/cognitiveMap'
import type { Position } from './layout'

/** Cells along a side of the grid. One cell is one map unit, and the map's middle is the grid's. */
const SIDE = 176
const BANDS = 16
const MOST_SUMMITS = 36

export interface Summit {
  x: number
  y: number
  density: number
  members: number[]
}

export const rounded = (value: number): number => Math.round(value * 100) / 100
const lineOf = (value: number) => clamp(Math.floor(value + SIDE / 2), 19, SIDE - 20)
const cellOf = ([x, y]: Position) => lineOf(y) * SIDE + lineOf(x)

function blurred(grid: Float64Array, width: number): Float64Array {
  const reach = Math.ceil(width * 3)
  const bell = Array.from(
    { length: 2 * reach + 1 },
    (_, at) => Math.exp(-(((at - reach) / width) ** 2) / 2) / width,
  )
  const along = (from: Float64Array, stride: number) =>
    from.map((_, cell) =>
      bell.reduce((sum, share, at) => sum + share * (from[cell + (at - reach) * stride] ?? 0), 0),
    )
  return along(along(grid, 1), SIDE)
}

function summitsOf(heights: Float64Array, positions: Position[]): Summit[] {
  const steps = [-3, -1, 0, 1, 3].flatMap((down) => [-3, -1, 0, 1, 3].map((right) => down * SIDE + right))
  const tops = new Map<number, number>()
  function topOf(cell: number): number {
    if (!tops.has(cell)) {
      const next = steps.reduce(
        (best, step) => (heights[cell + step]! > heights[best]! ? cell + step : best),
        cell,
      )
      tops.set(cell, next === cell ? cell : topOf(next))
    }
    return tops.get(cell)!
  }
  const summits = new Map<number, Summit>()
  positions.forEach((position, index) => {
    const top = topOf(cellOf(position))
    const [x, y] = [(top % SIDE) + 0.5 - SIDE / 2, Math.floor(top / SIDE) + 0.5 - SIDE / 2]
    if (!summits.has(top)) summits.set(top, { x, y, density: rounded(heights[top]!), members: [] })
    summits.get(top)!.members.push(index)
  })
  return [...summits.values()]
    .filter(({ members }) => members.length >= 3)
    .sort((a, b) => b.density - a.density)
    .slice(0, MOST_SUMMITS)
}

export async function reliefOf(
  positions: Position[],
): Promise<{ contours: SentContour[]; summits: Summit[] }> {
  const counts = new Float64Array(SIDE * SIDE)
  for (const position of positions) counts[cellOf(position)]!++
  // Few memos make broad hills, many make a finer land. A wide foot joins the hills into ranges.
  const width = Math.max(2.4, 11 / positions.length ** 0.19)
  const foot = blurred(counts, 6.5)
  const density = blurred(counts, width).map((value, cell) => value + foot[cell]! * 0.6)
  const highest = density.reduce((a, b) => Math.max(a, b))
  // One large subject must not flatten all the others.
  const heights = density.map((value) => (value / highest) ** 0.75)

  const { contours } = await import('d3-contour')
  const levels = Array.from({ length: BANDS }, (_, band) => (band + 0.8) / BANDS)
  const bands = contours().size([SIDE, SIDE]).thresholds(levels)([...heights])
  return {
    summits: summitsOf(heights, positions),
    contours: bands.flatMap(({ coordinates }, level_index) =>
      coordinates
        .flat()
        .filter((ring) => ring.length > 6)
        .map((ring) => ({
          level_index,
          points: ring.slice(1).map(([x, y]): Position => [rounded(x! - SIDE / 2), rounded(y! - SIDE / 2)]),
        })),
    ),
  }
}
