import type { Schedule, Step } from './schedule'

/** Makes a failing schedule as short and plain as it gets while it still fails. */
export async function shrinkSchedule(
  schedule: Schedule,
  fails: (schedule: Schedule) => Promise<boolean>,
): Promise<Schedule> {
  let best = schedule
  async function tryOut(changes: Partial<Schedule>): Promise<boolean> {
    const candidate = { ...best, ...changes }
    if (!(await fails(candidate))) return false
    best = candidate
    return true
  }

  // Without long stretches first, then without single steps, until none can go.
  for (let size = Math.ceil(best.steps.length / 2); size >= 1; size = size > 1 ? Math.ceil(size / 2) : 0) {
    for (let start = 0; start < best.steps.length;)
      if (!(await tryOut({ steps: best.steps.toSpliced(start, size) }))) start += size
    if (size === 1 && best.steps.length < schedule.steps.length) {
      schedule = best
      size = 2
    }
  }
  await tryOut({ clocks: [0, 0] })
  for (const index of best.steps.keys())
    for (const plainer of plainerSteps(best.steps[index]!))
      if (await tryOut({ steps: best.steps.with(index, plainer) })) break
  return best
}

function* plainerSteps(step: Step): Iterable<Step> {
  if (step.do === 'edit' && step.typing) yield { ...step, typing: 0 }
  if (step.pause) yield { ...step, pause: 0 }
  if (step.pause > 1000) yield { ...step, pause: 1000 }
}
