/**
 * Gives each point a place on the plane, near the points that it is tied to. Ties pull their two ends together, and
 * points that chance picks push each other away (the method is known as UMAP). A few thousand points take seconds,
 * so the work pauses after each round.
 */
import type { Position } from './layout'
import type { Breathe } from './meaning'

export interface Neighbour {
  place: number
  /** 0 for one that is just alike. */
  distance: number
}

const ROUNDS = 200
const PUSHES = 5
/** The closeness 1 / (1 + A · d^2B): nearly 1 up to a distance of 0.6, and falling like e^-d behind it. */
const [A, B] = [0.47, 1.382]
const LONGEST_STEP = 4

/** How strongly a point holds to each neighbour: the nearest fully, and log2 of their number in all. */
function holdsOf(neighbours: readonly Neighbour[]): number[] {
  const nearest = Math.min(...neighbours.map(({ distance }) => distance || Infinity))
  const holdAt = (width: number) =>
    neighbours.map(({ distance }) => (distance > nearest ? Math.exp((nearest - distance) / width) : 1))
  const wanted = Math.log2(neighbours.length)
  let [narrow, wide] = [1e-3, 1e3]
  for (let step = 0; step < 40; step++) {
    const middle = Math.sqrt(narrow * wide)
    if (holdAt(middle).reduce((sum, hold) => sum + hold) > wanted) wide = middle
    else narrow = middle
  }
  return holdAt(wide)
}

interface Tie {
  from: number
  to: number
  /** From one pull to the next, in rounds. */
  pause: number
}

async function tiesOf(neighbours: readonly Neighbour[][], breathe: Breathe): Promise<Tie[]> {
  const strengths = new Map<number, number>()
  for (const [from, row] of neighbours.entries()) {
    const others = row.filter(({ place }) => place !== from)
    const holds = holdsOf(others)
    others.forEach(({ place }, index) => {
      const pair = Math.min(from, place) * neighbours.length + Math.max(from, place)
      const other = strengths.get(pair) ?? 0
      strengths.set(pair, other + holds[index]! - other * holds[index]!)
    })
    await breathe()
  }
  const strongest = Math.max(...strengths.values())
  // In groups, each with the ties of one point. Taking turns between the two ends would throw many equal points about.
  const ties = neighbours.map((): Tie[] => [])
  for (const [pair, strength] of strengths) {
    const [a, b] = [Math.floor(pair / neighbours.length), pair % neighbours.length]
    const pause = strongest / strength
    if (pause > ROUNDS) continue
    ties[a]!.push({ from: a, to: b, pause })
    ties[b]!.push({ from: b, to: a, pause })
  }
  return ties.flat()
}

export async function fit(
  neighbours: readonly Neighbour[][],
  random: () => number,
  breathe: Breathe,
): Promise<Position[]> {
  const positions = neighbours.map((): Position => [random() * 20 - 10, random() * 20 - 10])
  const ties = await tiesOf(neighbours, breathe)
  const due = Float64Array.from(ties, ({ pause }) => pause)
  let pace = 1

  /** Moves a point towards another, or away from it where the force is positive. */
  function move(point: Position, other: Position, force: number, isMutual: boolean) {
    for (const axis of [0, 1] as const) {
      const step = Math.max(-LONGEST_STEP, Math.min(LONGEST_STEP, force * (point[axis] - other[axis])))
      point[axis] += step * pace
      if (isMutual) other[axis] -= step * pace
    }
  }
  const squareOf = (a: Position, b: Position) => (a[0] - b[0]) ** 2 + (a[1] - b[1]) ** 2

  for (let round = 1; round <= ROUNDS; round++) {
    ties.forEach(({ from, to, pause }, index) => {
      if (due[index]! > round) return
      due[index]! += pause
      const [point, other] = [positions[from]!, positions[to]!]
      const square = squareOf(point, other)
      if (square > 0) move(point, other, (-2 * A * B * square ** (B - 1)) / (1 + A * square ** B), true)
      for (let push = 0; push < PUSHES; push++) {
        const stranger = positions[Math.floor(random() * positions.length)]!
        if (stranger === point) continue
        const square = squareOf(point, stranger)
        move(point, stranger, (2 * B) / ((0.001 + square) * (1 + A * square ** B)), false)
      }
    })
    pace = 1 - round / ROUNDS
    await breathe()
  }
  return positions
}
