/**
 * Plays what chance makes of each of many seeds, on several threads, and prints each failure. The file that calls it
 * is also what the threads run:
 *
 *     await playSeeds(import.meta.url, { name: 'schedules', count, seed, threads }, findFailure)
 */
import { fileURLToPath } from 'node:url'
import { isMainThread, parentPort, Worker, workerData } from 'node:worker_threads'

export interface Seeds {
  /** What is played, in the plural. */
  name: string
  count: number
  /** The first one. The others follow it. */
  seed: number
  threads: number
}

export interface SeedResult {
  /** Null when all went well. */
  failure: string | null
  /** Whatever is worth counting over all seeds. */
  counts?: Record<string, number>
}

/** After so many milliseconds it says how far it is. */
const REPORT_MS = 20_000

export async function playSeeds(
  script: string,
  seeds: Seeds,
  play: (seed: number) => Promise<SeedResult>,
): Promise<void> {
  if (!isMainThread) {
    const { first, step, end } = workerData as Share
    for (let seed = first; seed < end; seed += step) parentPort!.postMessage(await play(seed))
    return
  }

  const { name, count, seed } = seeds
  const threads = Math.max(1, Math.min(count, seeds.threads))
  const startedAt = Date.now()
  console.log(`Playing ${count} ${name} from seed ${seed} on ${threads} threads`)
  let played = 0
  let failed = 0
  const sums: Record<string, number> = {}
  const reporting = setInterval(() => console.log(`${played} played, ${failed} failed`), REPORT_MS)
  const shares = Array.from({ length: threads }, (_, index) => {
    const share: Share = { first: seed + index, step: threads, end: seed + count }
    const worker = new Worker(fileURLToPath(script), { argv: process.argv.slice(2), workerData: share })
    worker.on('message', ({ failure, counts = {} }: SeedResult) => {
      if (failure) console.log(`\n${failure}`)
      if (failure) failed++
      played++
      for (const [what, number] of Object.entries(counts)) sums[what] = (sums[what] ?? 0) + number
    })
    return new Promise((resolve, reject) => worker.once('exit', resolve).once('error', reject))
  })
  await Promise.all(shares).finally(() => clearInterval(reporting))
  const seconds = Math.round((Date.now() - startedAt) / 1000)
  if (Object.keys(sums).length)
    console.log(
      `Done: ${Object.entries(sums)
        .map(([what, number]) => `${what} ${number}`)
        .join(', ')}`,
    )
  console.log(`${played} ${name} played in ${seconds} s, ${failed} failed`)
  process.exitCode = failed ? 1 : 0
}

interface Share {
  first: number
  step: number
  end: number
}
