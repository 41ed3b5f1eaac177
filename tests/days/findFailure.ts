import { shortenSteps } from '../sync/shrink'
import type { SeedResult } from '../support/playSeeds'
import { describeDay, makeDay, type Day } from './day'
import type { FoundFault } from './findFaults'
import type { World } from './play'

/** A day takes seconds, and its failure may need luck: after so long the shortest one so far has to do. */
const SHRINKING_MS = 240_000

/** Plays the day of a seed. When something comes out wrong, looks for a short one that shows it. */
export async function findFailure(world: World, seed: number): Promise<SeedResult> {
  const day = makeDay(seed)
  const { faults, done } = await world.play(day)
  const counts: Record<string, number> = {}
  for (const [index, { do: act }] of day.steps.entries())
    if (done[index]) counts[act] = (counts[act] ?? 0) + 1
  if (!faults.length) return { failure: null, counts }

  // A page that never came is no fault of the steps.
  if (!done.length) return { failure: describeFailure({ ...day, steps: [] }, faults), counts }

  const { kind } = faults[0]!
  const endAt = Date.now() + SHRINKING_MS
  let shown = faults
  // The day ends with the step that failed. What could not be done before it is no part of the failure.
  const played = day.steps.filter((_, index) => done[index] ?? index === done.length)
  const steps = await shortenSteps(played, async (steps) => {
    if (Date.now() > endAt) return false
    const found = await world.play({ ...day, steps })
    const isAlike = found.faults.some((fault) => fault.kind === kind)
    if (isAlike) shown = found.faults
    return isAlike
  })
  const short: Day = { ...day, steps }
  return { failure: describeFailure(short, shown), counts }
}

/** Those of this run, behind the numbers. */
const options = process.argv.includes('--native') ? ' --native' : ''

const describeFailure = (day: Day, faults: readonly FoundFault[]): string =>
  [
    `Seed ${day.seed} fails. Play it again with: npm run days -- 1 ${day.seed}${options}`,
    ...faults.map(({ kind, what }) => `  ${kind}: ${what}`),
    describeDay(day),
  ].join('\n')
