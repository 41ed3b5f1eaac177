/** Lays vectors out on a plane. A sample is fitted; the rest settle beside the fitted one that is most alike. */
import { clamp } from '@common/numbers'
import { fit, type Neighbour } from './fit'
import { dot, seededRandom, type Breathe } from './meaning'

export type Position = [x: number, y: number]

/** The land lies within about this distance of the middle, in map units. */
const RADIUS = 46
const MOST_FITTED = 1500
const LANDMARKS = 100
const AROUND_LANDMARK = 120

/** The places of the `count` candidates that are most like a vector, the best first. */
function mostAlike(vector: Float32Array, candidates: Float32Array[], count: number): Neighbour[] {
  const best: Neighbour[] = []
  candidates.forEach((candidate, place) => {
    const distance = Math.max(0, 1 - dot(vector, candidate))
    if (best.length === count && distance >= best.at(-1)!.distance) return
    best.splice(best.findLastIndex((other) => other.distance <= distance) + 1, 0, { place, distance })
    if (best.length > count) best.pop()
  })
  return best
}

function sampleOf<Item>(items: Item[], count: number, random: () => number): Item[] {
  let missing = count
  return items.filter((_, index) => random() * (items.length - index) < missing && missing-- > 0)
}

/** Each with those that are most like it, itself among them. */
async function neighboursOf(vectors: Float32Array[], breathe: Breathe): Promise<Neighbour[][]> {
  const count = clamp(Math.round(Math.sqrt(vectors.length) * 0.8), 5, 20)
  const neighbours = []
  for (const vector of vectors) {
    neighbours.push(mostAlike(vector, vectors, count))
    await breathe()
  }
  return neighbours
}

/**
 * Subjects without a common word drift far apart, and would be specks in an empty sea. Seen from one direction
 * after the other, every dot moves a little towards where an even spread would have it.
 */
function closeGaps(positions: Position[]) {
  const mean = (of: (position: Position) => number) =>
    positions.reduce((sum, one) => sum + of(one), 0) / positions.length
  const [middleX, middleY] = [mean(([x]) => x), mean(([, y]) => y)]
  const scale = (RADIUS * 0.7) / (Math.sqrt(mean(([x, y]) => (x - middleX) ** 2 + (y - middleY) ** 2)) || 1)
  for (const position of positions) {
    position[0] = (position[0] - middleX) * scale
    position[1] = (position[1] - middleY) * scale
  }
  for (let turn = 0; turn < 24; turn++) {
    const [cos, sin] = [Math.cos(turn * 2.4), Math.sin(turn * 2.4)]
    const along = ([x, y]: Position) => x * cos + y * sin
    positions
      .toSorted((a, b) => along(a) - along(b))
      .forEach((position, rank) => {
        const even = ((2 * rank + 1) / positions.length - 1) * RADIUS * 0.85
        const step = (even - along(position)) * 0.075
        position[0] += step * cos
        position[1] += step * sin
      })
  }
}

export async function layOut(vectors: (Float32Array | null)[], breathe: Breathe): Promise<Position[]> {
  const random = seededRandom()
  const around = ([x, y]: Position, distance: number): Position => {
    const angle = random() * 2 * Math.PI
    return [x + Math.cos(angle) * distance, y + Math.sin(angle) * distance]
  }
  const fitted = sampleOf(
    vectors.filter((vector) => vector !== null),
    MOST_FITTED,
    random,
  )
  if (fitted.length < 10) return vectors.map(() => around([0, 0], Math.sqrt(random()) * RADIUS))

  const positions = await fit(await neighboursOf(fitted, breathe), random, breathe)
  closeGaps(positions)
  const known = new Map(fitted.map((vector, place) => [vector, positions[place]!]))
  const landmarks = sampleOf(fitted, LANDMARKS, random)
  const districts = landmarks.map((landmark) =>
    mostAlike(landmark, fitted, AROUND_LANDMARK).map(({ place }) => fitted[place]!),
  )
  function settle(vector: Float32Array): Position {
    const candidates = mostAlike(vector, landmarks, 2).flatMap(({ place }) => districts[place]!)
    const host = candidates[mostAlike(vector, candidates, 3)[Math.floor(random() * 3)]!.place]!
    return around(known.get(host)!, Math.sqrt(-2 * Math.log(random())) * 0.9)
  }

  const all: Position[] = []
  for (const vector of vectors) {
    // What belongs to no subject lies along the shore.
    all.push(
      vector ? (known.get(vector) ?? settle(vector)) : around([0, 0], RADIUS * (1.05 + random() * 0.12)),
    )
    await breathe()
  }
  return all
}
