import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { effectScope } from 'vue'
import { createPoller } from './poller'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

function slowService() {
  const waiting: { resolve: (answer: string) => void; reject: (error: Error) => void }[] = []
  const taken: string[] = []
  const poller = createPoller({
    intervalMs: 100,
    ask: () => new Promise<string>((resolve, reject) => waiting.push({ resolve, reject })),
    take: (answer) => taken.push(answer),
  })
  return { poller, waiting, taken }
}

test('one request is on its way at a time, and a failed one is followed by the next', async () => {
  const { poller, waiting, taken } = slowService()
  poller.start()
  await vi.advanceTimersByTimeAsync(1000)
  expect(waiting).toHaveLength(1)
  waiting[0]!.reject(new Error('gone'))
  await vi.advanceTimersByTimeAsync(100)
  waiting[1]!.resolve('running')
  await vi.advanceTimersByTimeAsync(0)
  expect(taken).toEqual(['running'])
})

test('an answer to an earlier start, or to a view that has closed, is dropped and leaves no timer', async () => {
  const view = effectScope()
  const { poller, waiting, taken } = view.run(slowService)!
  poller.start()
  poller.start()
  waiting[0]!.resolve('old')
  await vi.advanceTimersByTimeAsync(0)
  view.stop()
  waiting[1]!.resolve('late')
  await vi.advanceTimersByTimeAsync(0)
  expect([taken, vi.getTimerCount(), poller.isRunning]).toEqual([[], 0, false])
})
