/**
 * Gives each memo a short vector, so that memos on one subject point the same way even where they share no word:
 * the main directions of the table of memos and words, found by multiplying with it a few times.
 */
export type Breathe = () => Promise<void>

const MOST_WORDS = 20_000
const MOST_DIMENSIONS = 32
const ROUNDS = 5

/** The same numbers in every run, so that the same memos give the same map. */
export function seededRandom(): () => number {
  let state = 20_250_101
  return () => (state = (state * 48_271) % 2_147_483_647) / 2_147_483_647
}

export function dot(a: Float32Array, b: Float32Array): number {
  let sum = 0
  for (let at = 0; at < a.length; at++) sum += a[at]! * b[at]!
  return sum
}

function addTo(sum: Float32Array, part: Float32Array, factor: number) {
  for (let at = 0; at < sum.length; at++) sum[at]! += part[at]! * factor
}

/** False for a vector without a direction, which becomes all zeros. */
function normalize(vector: Float32Array): boolean {
  const length = Math.sqrt(dot(vector, vector))
  const factor = length > 1e-4 ? 1 / length : 0
  for (let at = 0; at < vector.length; at++) vector[at]! *= factor
  return factor > 0
}

async function makeColumnsOrthonormal(rows: Float32Array[], size: number, breathe: Breathe) {
  const done: Float32Array[] = []
  for (let at = 0; at < size; at++) {
    const column = Float32Array.from(rows, (row) => row[at]!)
    normalize(column)
    for (const other of done) addTo(column, other, -dot(column, other))
    normalize(column)
    done.push(column)
    rows.forEach((row, index) => (row[at] = column[index]!))
    await breathe()
  }
}

/** Lists of vectors are long, and each takes its time to make. */
async function listOf<Item>(length: number, make: () => Item, breathe: Breathe): Promise<Item[]> {
  const items: Item[] = []
  while (items.length < length) {
    items.push(make())
    await breathe()
  }
  return items
}

export interface Word {
  /** In how many memos it stands. */
  frequency: number
  weight: number
}

/** A unit vector for each memo; null for one that shares no word with any other. */
export async function embed(
  memos: Word[][],
  words: Word[],
  breathe: Breathe,
): Promise<(Float32Array | null)[]> {
  const shared = words
    .filter(({ frequency }) => frequency > 1)
    .sort((a, b) => b.frequency - a.frequency)
    .slice(0, MOST_WORDS)
  const places = new Map(shared.map((word, place) => [word, place]))
  const weights = shared.map(({ frequency, weight }) => weight * Math.log((memos.length + 1) / frequency))
  const table: { own: number[]; scale: number }[] = []
  for (const memo of memos) {
    const own = memo.map((word) => places.get(word)).filter((place) => place !== undefined)
    table.push({ own, scale: 1 / Math.sqrt(own.reduce((sum, place) => sum + weights[place]! ** 2, 0)) })
    await breathe()
  }

  const size = Math.min(MOST_DIMENSIONS, Math.round(Math.sqrt(memos.length) * 1.3))
  const random = seededRandom()
  const empty = () => new Float32Array(size)
  let directions = await listOf(shared.length, () => empty().map(() => random() - 0.5), breathe)
  const vectors = await listOf(memos.length, empty, breathe)
  for (let round = 0; round <= ROUNDS; round++) {
    const next = await listOf(shared.length, empty, breathe)
    for (const [index, { own, scale }] of table.entries()) {
      const vector = vectors[index]!.fill(0)
      for (const place of own) addTo(vector, directions[place]!, weights[place]! * scale)
      for (const place of own) addTo(next[place]!, vector, weights[place]! * scale)
      if (index % 100 === 0) await breathe()
    }
    await makeColumnsOrthonormal(next, size, breathe)
    directions = next
  }
  return vectors.map((vector) => (normalize(vector) ? vector : null))
}
