import type { Schedule, Step } from './schedule'

/** Makes a failing schedule as short and plain as it gets while it still fails. */
export async function shrinkSchedule(
  schedule: Schedule,
  fails: (schedule: Schedule) => Promise<boolean>,
): Promise<Schedule> {
  const steps = await shortenSteps(schedule.steps, (steps) => fails({ ...schedule, steps }))
  let best = { ...schedule, steps }
  async function tryOut(changes: Partial<Schedule>): Promise<boolean> {
    const candidate = { ...best, ...changes }
    if (!(await fails(candidate))) return false
    best = candidate
    return true
  }

  await tryOut({ clocks: [0, 0] })
  for (const index of best.steps.keys())
    for (const plainer of plainerSteps(best.steps[index]!))
      if (await tryOut({ steps: best.steps.with(index, plainer) })) break
  return best
}

/** Leaves steps out while what is left still fails. */
export async function shortenSteps<Step>(
  steps: Step[],
  fails: (steps: Step[]) => Promise<boolean>,
): Promise<Step[]> {
  let best = steps
  // Without long stretches first, then without single steps, until none can go.
  for (let size = Math.ceil(best.length / 2); size >= 1; size = size > 1 ? Math.ceil(size / 2) : 0) {
    for (let start = 0; start < best.length;) {
      const candidate = best.toSpliced(start, size)
      if (await fails(candidate)) best = candidate
      else start += size
    }
    if (size === 1 && best.length < steps.length) {
      steps = best
      size = 2
    }
  }
  return best
}

function* plainerSteps(step: Step): Iterable<Step> {
  if (step.do === 'edit' && step.typing) yield { ...step, typing: 0 }
  if (step.pause) yield { ...step, pause: 0 }
  if (step.pause > 1000) yield { ...step, pause: 1000 }
}
