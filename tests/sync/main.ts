/**
 * `npm run sync-schedules -- COUNT [SEED] [--alone]`: plays that many random schedules, the first with this seed, on
 * several threads: of two devices, or of one alone. It prints each failure as a short schedule, and how to play it again.
 */
import { availableParallelism } from 'node:os'
import { playSeeds } from '../support/playSeeds'
import { describeFailure, findFailure } from './findFailure'

const options = process.argv.slice(2)
const isAlone = options.includes('--alone')
const [count = 1000, seed = Date.now() % 1e9] = options.filter((option) => option !== '--alone').map(Number)
const threads = Math.floor(availableParallelism() / 2)
await playSeeds(import.meta.url, { name: 'schedules', count, seed, threads }, async (each) => {
  const failure = await findFailure(each, isAlone)
  return { failure: failure && describeFailure(failure) }
})
