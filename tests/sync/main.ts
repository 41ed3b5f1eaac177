/**
 * `npm run sync-schedules -- COUNT [SEED]`: plays that many random schedules, the first with this seed, on
 * several threads. It prints each failure as a short schedule, and how to play it again.
 */
import { availableParallelism } from 'node:os'
import { fileURLToPath } from 'node:url'
import { isMainThread, parentPort, Worker, workerData } from 'node:worker_threads'
import { describeFailure, findFailure } from './findFailure'

interface Share {
  first: number
  step: number
  end: number
}

if (isMainThread) await playAll(Number(process.argv[2] ?? 1000), Number(process.argv[3] ?? Date.now() % 1e9))
else await playShare(workerData as Share)

async function playAll(count: number, seed: number): Promise<void> {
  const startedAt = Date.now()
  const threads = Math.min(count, Math.max(1, Math.floor(availableParallelism() / 2)))
  console.log(`Playing ${count} schedules from seed ${seed} on ${threads} threads`)
  let played = 0
  let failed = 0
  const shares = Array.from({ length: threads }, (_, index) => {
    const share: Share = { first: seed + index, step: threads, end: seed + count }
    const worker = new Worker(fileURLToPath(import.meta.url), { workerData: share })
    worker.on('message', (failure: string | null) => {
      if (failure) console.log(`\n${failure}`)
      if (failure) failed++
      if (++played % 500 === 0) console.log(`${played} played, ${failed} failed`)
    })
    return new Promise((resolve, reject) => worker.once('exit', resolve).once('error', reject))
  })
  await Promise.all(shares)
  const seconds = Math.round((Date.now() - startedAt) / 1000)
  console.log(`${played} schedules played in ${seconds} s, ${failed} failed`)
  process.exitCode = failed ? 1 : 0
}

async function playShare({ first, step, end }: Share): Promise<void> {
  for (let seed = first; seed < end; seed += step) {
    const failure = await findFailure(seed)
    parentPort!.postMessage(failure && describeFailure(failure))
  }
}
