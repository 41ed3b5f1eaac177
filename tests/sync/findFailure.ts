import type { FoundFault } from './findFaults'
import { playSchedule } from './play'
import { describeSchedule, makeSchedule, type Schedule } from './schedule'
import { shrinkSchedule } from './shrink'

export interface Failure {
  seed: number
  /** The shortest schedule found that fails in the same way. */
  schedule: Schedule
  faults: FoundFault[]
}

/** Plays the schedule of a seed. When something comes out wrong, looks for a short one that shows it. */
export async function findFailure(seed: number, isAlone: boolean): Promise<Failure | null> {
  const schedule = makeSchedule(seed, isAlone)
  const faults = await playSchedule(schedule)
  if (!faults.length) return null
  const { kind } = faults[0]!
  const failsAlike = async (candidate: Schedule) =>
    (await playSchedule(candidate)).some((fault) => fault.kind === kind)
  const short = await shrinkSchedule(schedule, failsAlike)
  return { seed, schedule: short, faults: await playSchedule(short) }
}

export const describeFailure = ({ seed, schedule, faults }: Failure): string =>
  [
    `Seed ${seed} fails. Play it again with: npm run sync-schedules -- 1 ${seed}${schedule.clocks.length > 1 ? '' : ' --alone'}`,
    ...faults.map(({ kind, what }) => `  ${kind}: ${what}`),
    describeSchedule(schedule),
  ].join('\n')
