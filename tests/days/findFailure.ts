import { shortenSteps } from '../sync/shrink'
import type { SeedResult } from '../support/playSeeds'
import { describeDay, makeDay, type Day } from './day'
import type { FoundFault } from './findFaults'
import type { World } from './play'

/** A day takes seconds, and its failure may need luck: after so long the shortest one so far has to do. */
const SHRINKING_MS = 180_000

/** Plays the day of a seed. When something comes out wrong, looks for a short one that shows it. */
export async function findFailure(world: World, seed: number): Promise<SeedResult> {
  const day = makeDay(seed)
  const { faults, done } = await world.play(day)
  const counts: Record<string, number> = {}
  for (const [index, { do: act }] of day.steps.entries())
    if (done[index]) counts[act] = (counts[act] ?? 0) + 1
  if (!faults.length) return { failure: null, counts }

  const { kind } = faults[0]!
  const endAt = Date.now() + SHRINKING_MS
  let shown = faults
  // What was done up to the failure, without what could not be done.
  const played = day.steps.filter((_, index) => done[index])
  const steps = await shortenSteps(played, async (steps) => {
    if (Date.now() > endAt) return false
    const found = await world.play({ seed, steps })
    const isAlike = found.faults.some((fault) => fault.kind === kind)
    if (isAlike) shown = found.faults
    return isAlike
  })
  const short: Day = { seed, steps }
  return { failure: describeFailure(short, shown, steps.length === played.length ? day : short), counts }
}

const describeFailure = ({ seed }: Day, faults: readonly FoundFault[], day: Day): string =>
  [
    `Seed ${seed} fails. Play it again with: npm run days -- 1 ${seed}`,
    ...faults.map(({ kind, what }) => `  ${kind}: ${what}`),
    describeDay(day),
  ].join('\n')
