/**
 * `npm run days -- COUNT [SEED] [--native]`: plays that many random days of a user, the first with this seed, some at a
 * time. Chromium plays them, or the client's own windows. It prints each failure as a short day, and how to play it
 * again.
 */
import { availableParallelism } from 'node:os'
import { isMainThread } from 'node:worker_threads'
import { playSeeds } from '../support/playSeeds'
import { startChromium } from './chromiumEngine'
import { findFailure } from './findFailure'
import { startNative } from './nativeEngine'
import { World } from './play'

const options = process.argv.slice(2)
const isNative = options.includes('--native')
const [count = 10, seed = Date.now() % 1e9] = options.filter((option) => option !== '--native').map(Number)
const threads = Math.floor(availableParallelism() / 2)
// The first thread only counts.
const world = isMainThread ? null : await World.start(isNative ? startNative : startChromium)
await playSeeds(import.meta.url, { name: 'days', count, seed, threads }, (each) => findFailure(world!, each))
await world?.close()
