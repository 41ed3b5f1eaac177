import { beforeEach, expect, test, vi } from 'vitest'
import type { Backend } from '../backend'
import { eventStream } from '../http/eventStream'
import { Database } from '../storage/database'
import { schemaSteps } from '../subjects'
import { findJob, INTERRUPTED, listJobs, type JobKind } from './jobs'
import { JobRunner } from './runner'

/** Counts up to its input, and waits before each number until the test lets it go on. */
let steps: (() => void)[]
const counting = (afterRestart: JobKind['afterRestart']): JobKind<number, string, number> => ({
  name: afterRestart,
  afterRestart,
  async run(job) {
    if (job.input < 0) throw new Error('Cannot count down')
    for (let count = (job.progress ?? 0) + 1; count <= job.input; count++) {
      await new Promise<void>((resolve) => steps.push(resolve))
      job.emit('count', count)
      job.save(count)
    }
    return 'counted'
  },
  onEnd: ({ status }, { emit }) => void emit('end', status),
})
const [resuming, failing] = [counting('resume'), counting('fail')]
const busy: JobKind = {
  name: 'busy',
  afterRestart: 'fail',
  async run(job) {
    for (;;) await job.breathe()
  },
}

let backend: Backend
function restart() {
  backend.jobs?.stop()
  steps = []
  backend.jobs = new JobRunner(() => backend, [resuming, failing, busy])
  backend.jobs.recover()
}
beforeEach(() => {
  backend = { database: new Database(null, schemaSteps), now: () => 5 } as Backend
  backend.database.run(
    `INSERT INTO accounts (id, email, password, name, slug, language, created_at) VALUES (1, '', '', '', '', '', 0)`,
  )
  restart()
})

async function step() {
  await vi.waitUntil(() => steps.length > 0, { interval: 1, timeout: 20_000 })
  steps.shift()!()
  await Promise.resolve()
}
async function heard(id: number, after = 0) {
  const frames: string[] = []
  for await (const { number, data } of backend.jobs.follow(id, after))
    frames.push(`${number}:${String(data)}`)
  return frames
}

test('an early reader follows, a late one gets the same frames, and a key gives the same job', async () => {
  const { id } = backend.jobs.start(failing, 1, 2, 'request')
  const early = heard(id)
  expect(backend.jobs.start(failing, 1, 9, 'request').id).toBe(id)
  await step()
  await step()
  expect(await early).toEqual(['1:1', '2:2', '3:completed'])
  expect(listJobs(backend, failing, 1)).toMatchObject([{ status: 'completed', result: 'counted' }])
  expect(findJob(backend, failing, 2, { id })).toBeNull()

  let text = ''
  for await (const piece of eventStream(backend.jobs.follow(id, 1)).response.body as AsyncIterable<Buffer>)
    text += piece.toString()
  expect(text).toBe(':\n\nid: 2\nevent: count\ndata: 2\n\nid: 3\nevent: end\ndata: completed\n\n')
})

test('a canceled job says no more, and one that throws has failed', async () => {
  const { id } = backend.jobs.start(failing, 1, 5)
  await step()
  expect([backend.jobs.cancel(id), backend.jobs.cancel(id)]).toEqual([true, false])
  await step()
  expect(await heard(id)).toEqual(['1:1', '2:canceled'])

  vi.spyOn(console, 'error').mockImplementationOnce(() => {})
  expect(await heard(backend.jobs.start(failing, 1, -1).id)).toEqual(['1:failed'])
  expect(listJobs(backend, failing, 1, { status: 'failed' })).toMatchObject([{ error: 'Cannot count down' }])
})

test('after a restart a job has gone on or has failed', async () => {
  const goesOn = backend.jobs.start(resuming, 1, 2)
  await step()
  const fails = backend.jobs.start(failing, 1, 2)
  restart()
  await step()
  expect(await heard(goesOn.id)).toEqual(['1:1', '2:2', '3:completed'])
  expect(await heard(fails.id)).toEqual(['1:failed'])

  const endless = backend.jobs.start(resuming, 1, 2)
  for (let count = 0; count < 3; count++) restart()
  expect(findJob(backend, resuming, 1, endless)).toMatchObject({ status: 'failed', error: INTERRUPTED })
})

test('a job that only computes lets timers run, and ends with its account', async () => {
  const following = heard(backend.jobs.start(busy, 1, null).id)
  await new Promise((resolve) => setTimeout(resolve, 30))
  backend.database.run('DELETE FROM accounts')
  expect(await following).toEqual([])
})
