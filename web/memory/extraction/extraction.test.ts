// @vitest-environment jsdom
import { afterEach, expect, test, vi } from 'vitest'
import { createApp, effectScope } from 'vue'
import { ApiClient, createServices, usePageServices, type Outcome } from '@web/services'
import { SimulatedBrowser, createTestPage } from '@web/services/testing'
import { createPageStore } from '@web/store'
import { buildColdstartBody, wholeRange, type MemoRange } from './memoRange'
import { percentOf } from './progress'
import { useColdstart } from './useColdstart'

afterEach(() => vi.useRealTimers())

test.each<[Partial<MemoRange>, object]>([
  [{ dateRange: 'last7Days' }, { begin_at: '2024-03-25', end_at: '2024-03-31' }],
  [{ dateRange: 'month' }, { begin_at: '2024-02-29', end_at: '2024-03-31' }],
  [{ dateRange: 'custom', startDate: '2024-01-01', tagRange: 'contain' }, {}],
  [{ tags: ['a'] }, {}],
  [{ tagRange: 'contain', tags: ['a'] }, { tags: ['a'] }],
])('the range %o is sent as %o', (range, body) => {
  expect(buildColdstartBody({ ...wholeRange(), ...range }, new Date(2024, 2, 31, 9).getTime())).toEqual(body)
})

test('the percentage rises with the batches', () => {
  const batches = [
    [0, 0],
    [3, 4],
    [9, 4],
  ]
  const percents = batches.map(([batch_completed, batch_total]) =>
    percentOf({ status: 'extracting', batch_completed, batch_total }),
  )
  expect([...percents, percentOf({ status: 'queued' })]).toEqual([25, 66, 80, 10])
})

test('a slow poll is never overtaken, and none is left once the view has gone', async () => {
  vi.useFakeTimers()
  const window = new SimulatedBrowser().openWindow()
  usePageServices(createServices(window, createTestPage()))
  createApp({}).use(createPageStore(window.storage))
  const waiting: ((outcome: Outcome) => void)[] = []
  vi.spyOn(ApiClient, 'get').mockImplementation(
    () => new Promise((resolve) => waiting.push(resolve as never)),
  )
  async function answer(status: string) {
    waiting.shift()!({ kind: 'done', data: { status }, message: '' })
    await vi.advanceTimersByTimeAsync(60_000)
  }

  const scope = effectScope()
  const { view } = scope.run(useColdstart)!
  await answer('merging')
  expect([view.value, waiting.length]).toEqual(['generating', 1])
  scope.stop()
  await answer('merging')
  expect([waiting.length, vi.getTimerCount()]).toEqual([0, 0])
})
