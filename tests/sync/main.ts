/**
 * `npm run sync-schedules -- COUNT [SEED]`: plays that many random schedules, the first with this seed, on
 * several threads. It prints each failure as a short schedule, and how to play it again.
 */
import { availableParallelism } from 'node:os'
import { playSeeds } from '../support/playSeeds'
import { describeFailure, findFailure } from './findFailure'

const [count = 1000, seed = Date.now() % 1e9] = process.argv.slice(2).map(Number)
const threads = Math.floor(availableParallelism() / 2)
await playSeeds(import.meta.url, { name: 'schedules', count, seed, threads }, async (each) => {
  const failure = await findFailure(each)
  return { failure: failure && describeFailure(failure) }
})
