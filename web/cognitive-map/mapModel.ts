/** The service's answer, checked once, as the renderers and the poster read it. A point is known by its index. */
import { DAY_MS } from '@common/durations'
import { twoDigits } from '@common/numbers'
import type {
  CognitiveMapPeak,
  CognitiveMapPoint,
  CognitiveMapResult,
  SentContour,
} from '@common/service/cognitiveMap'

export interface Spot {
  x: number
  y: number
}

/**
 * `points` are the corners as sent, `render_points` a smoothed copy, or the same array when there
 * are under five corners.
 */
export interface CognitiveMapContour {
  band: number
  points: Spot[]
  render_points: Spot[]
}

export interface CognitiveMapShareStats {
  noteCount: number
  daysSpan: number
  islandCount: number
  earliestDate: string
}

export interface CognitiveMapModel {
  pts: CognitiveMapPoint[]
  /** The lowest band first. */
  contours: CognitiveMapContour[]
  /** `share` is the density against that of the densest peak. */
  peaks: (CognitiveMapPeak & { share: number })[]
  /**
   * As sent by the service, or else worked out from the points and peaks.
   */
  shareStats: CognitiveMapShareStats
  /** World units in a map unit. */
  SPREAD: number
  /**
   * The band of the highest contour that was kept, not a count; 0 without contours.
   */
  maxLevel: number
  title: string
}

/**
 * Numeric text such as "3.5" is converted; what gives no finite number becomes 0, so that no NaN
 * reaches the drawing.
 */
const numberOf = (value: unknown) => (Number.isFinite(Number(value)) ? Number(value) : 0)
const listOf = <Item>(value: Item[] | undefined) => (Array.isArray(value) ? value : [])

/**
 * Uses the local clock. The result is compared with the start of a point's date, so both need the
 * same year-month form.
 */
export function getCurrentMonth(): string {
  const now = new Date()
  return `${now.getFullYear()}-${twoDigits(now.getMonth() + 1)}`
}

/**
 * Runs up to 1 for the highest band and stays above 0 for the lowest: with a `maxLevel` of 4, band
 * 0 gives 0.2.
 */
export const relativeHeight = ({ maxLevel }: CognitiveMapModel, band: number): number =>
  (band + 1) / (maxLevel + 1)

/**
 * Pulls each corner a little towards the midpoint of its two neighbours. With ten corners, one at
 * 0 between neighbours at 10 moves to 1.8. Longer loops get a second pass, and from 28 corners on
 * a slightly weaker pull.
 */
function buildRenderableContourPoints(points: Spot[]): Spot[] {
  if (points.length < 5) return points
  const weight = points.length >= 28 ? 0.16 : 0.18
  const smooth = (loop: Spot[]) =>
    loop.map(({ x, y }, at) => {
      // The loop is closed: `at(-1)` gives the first corner its neighbour, and the remainder does
      // so for the last. Reading from the old loop keeps corners already moved from affecting the
      // next.
      const [before, after] = [loop.at(at - 1)!, loop[(at + 1) % loop.length]!]
      return {
        x: x + ((before.x + after.x) / 2 - x) * weight,
        y: y + ((before.y + after.y) / 2 - y) * weight,
      }
    })
  return points.length >= 18 ? smooth(smooth(points)) : smooth(points)
}

function normalizeContour({ points: pairs, level_index, level }: SentContour): CognitiveMapContour {
  const points = listOf(pairs).map(([x, y]) => ({ x: numberOf(x), y: numberOf(y) }))
  // A `level_index` of 0 is valid, hence the finite check instead of a test for truth.
  const band = Number.isFinite(level_index) ? level_index! : Number.isInteger(level) ? level! : 0
  return { band, points, render_points: buildRenderableContourPoints(points) }
}

function shareStatsOf(
  result: CognitiveMapResult,
  points: CognitiveMapPoint[],
  islandCount: number,
): CognitiveMapShareStats {
  const sent = result.share_stats ?? result.shareStats ?? {}
  const noteCount = numberOf(sent.note_count ?? sent.noteCount)
  // A count of 0 or none discards the other sent figures too, so the statistics come from one
  // source and are not mixed.
  if (noteCount) {
    const earliest = sent.earliest_date ?? sent.earliestDate
    return {
      noteCount,
      daysSpan: numberOf(sent.days_span ?? sent.daysSpan),
      islandCount: numberOf(sent.island_count ?? sent.islandCount),
      earliestDate: typeof earliest === 'string' ? earliest : '',
    }
  }
  // Dates are sorted as text, which is their order in time as long as the year comes first and the
  // parts are padded.
  const dates = [...new Set(points.map(({ date }) => date))].filter(Boolean).sort()
  // Both end days count: 1 January to 3 January is 2 days apart and gives 3. Without dates the
  // span is 0.
  const daysSpan = dates[0] ? Math.round((Date.parse(dates.at(-1)!) - Date.parse(dates[0])) / DAY_MS) + 1 : 0
  return { noteCount: points.length, daysSpan, islandCount, earliestDate: dates[0] ?? '' }
}

export function buildMapModel(result: CognitiveMapResult): CognitiveMapModel {
  // No point is dropped or moved here, because a point is known by its index.
  const pts = listOf(result.points).map(({ memo_id, slug, x, y, date }) => ({
    memo_id,
    slug: slug || '',
    x: numberOf(x),
    y: numberOf(y),
    date: date || '',
  }))
  // Fewer than three corners enclose no area. The sort also lets `maxLevel` be read from the last
  // contour.
  const contours = listOf(result.contours)
    .map(normalizeContour)
    .filter(({ points }) => points.length >= 3)
    .sort((a, b) => a.band - b.band)
  const peaks = listOf(result.peaks).map((peak) => ({
    ...peak,
    density: Math.max(0, numberOf(peak.density)),
  }))
  // The 0 covers an empty list, and the 1 avoids dividing by zero when no peak has a density.
  // Densities 2 and 8 give shares 0.25 and 1.
  const densest = Math.max(0, ...peaks.map(({ density }) => density)) || 1
  return {
    pts,
    contours,
    peaks: peaks.map((peak) => ({ ...peak, share: peak.density / densest })),
    shareStats: shareStatsOf(result, pts, peaks.length),
    SPREAD: Number.isFinite(result.spread) && result.spread ? result.spread : 8,
    maxLevel: contours.at(-1)?.band ?? 0,
    title: result.title || '',
  }
}

/** The box around some spots. It has a size even when they all lie in one place. */
export function boundsOf(spots: Spot[]) {
  let [left, top, right, bottom] = [Infinity, Infinity, -Infinity, -Infinity]
  for (const { x, y } of spots) {
    left = Math.min(left, x)
    top = Math.min(top, y)
    right = Math.max(right, x)
    bottom = Math.max(bottom, y)
  }
  return { left, top, width: right - left || 1, height: bottom - top || 1 }
}

/**
 * Counts the edges that a ray to the right of the spot crosses; an odd number means inside. In a
 * square from 0 to 10, the spot (5, 5) crosses the edge at 10 but not the one at 0.
 */
export function pointInPoly({ x, y }: Spot, polygon: Spot[]): boolean {
  let isInside = false
  // Starting from the last corner closes the polygon. An empty one skips the loop and answers
  // false.
  let before = polygon.at(-1)!
  for (const corner of polygon) {
    // The strict comparison on both ends counts a shared corner once and rules out level edges, so
    // the division below has no zero divisor.
    if (
      corner.y > y !== before.y > y &&
      x < ((before.x - corner.x) * (y - corner.y)) / (before.y - corner.y) + corner.x
    )
      isInside = !isInside
    before = corner
  }
  return isInside
}

/** The key of the poster's title. Of equal scores the earlier wins. */
export function computeUserTitle({ noteCount, daysSpan, islandCount }: CognitiveMapShareStats): string {
  // A span of 0 days is taken as 1, which avoids a division by zero.
  const perDay = noteCount / Math.max(daysSpan, 1)
  // Scores are mostly multiples of a threshold, which makes them comparable. For 600 notes in 300
  // days on 4 islands, "daily" scores 4, "sparing" 0.6 and "deep" 1.2 * 1.25 = 1.5, so "daily"
  // wins.
  const candidates: [string, number][] = [
    ['explorer', 0],
    [perDay >= 1 ? 'daily' : perDay >= 0.5 ? 'steady' : 'stepwise', perDay / 0.5],
    [noteCount >= 3000 ? 'library' : noteCount >= 1000 ? 'tower' : 'sparing', noteCount / 1000],
    ['deep', islandCount <= 5 && noteCount >= 500 ? (noteCount / 500) * (5 / Math.max(islandCount, 1)) : 0],
    ['broad', islandCount >= 10 ? islandCount / 10 : 0],
    ['lasting', daysSpan >= 1095 ? daysSpan / 1095 : 0],
  ]
  return candidates.reduce((best, next) => (next[1] > best[1] ? next : best))[0]
}
