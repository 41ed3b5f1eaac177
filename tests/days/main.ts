/**
 * `npm run days -- COUNT [SEED]`: plays that many random days of a user in Chromium, the first with this seed, some
 * at a time. It prints each failure as a short day, and how to play it again.
 */
import { availableParallelism } from 'node:os'
import { isMainThread } from 'node:worker_threads'
import { playSeeds } from '../support/playSeeds'
import { startChromium } from './chromiumEngine'
import { findFailure } from './findFailure'
import { World } from './play'

const [count = 10, seed = Date.now() % 1e9] = process.argv.slice(2).map(Number)
const threads = Math.floor(availableParallelism() / 2)
// The first thread only counts.
const world = isMainThread ? null : await World.start(startChromium)
await playSeeds(import.meta.url, { name: 'days', count, seed, threads }, (each) => findFailure(world!, each))
await world?.close()
