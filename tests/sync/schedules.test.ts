import { expect, test } from 'vitest'
import { playSchedule } from './play'
import { describeSchedule, makeSchedule } from './schedule'
import { shrinkSchedule } from './shrink'

const [seed = 1, count = 20] = (process.env.SEEDS ?? '').split(',').filter(Boolean).map(Number)

test('x', async () => {
  let bad = 0
  const started = Date.now()
  for (let s = seed; s < seed + count; s++) {
    const schedule = makeSchedule(s)
    const faults = await playSchedule(schedule)
    if (faults.length && bad++ < 3) {
      const short = await shrinkSchedule(schedule, async (c) => (await playSchedule(c)).some(({kind}) => kind === faults[0].kind))
      console.log(s, faults, describeSchedule(short), await playSchedule(short))
    }
  }
  console.log(bad, 'bad of', count, (Date.now() - started) / count, 'ms each')
  expect(bad).toBe(0)
}, 600_000)
