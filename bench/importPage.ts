/**
 * The measured page: the local road of the import, against the batch insert alone. Half of that runs
 * before the import and half after it, so that both write into a database of the same size on average.
 */
import { today } from '@common/dates'
import { DBUtil } from '@web/data'
import { importLocally } from '@web/import/engine/localImport'
import { startSamplePage } from '@web/shell/samplePage'
import { makeMemos } from './dataMemos.mjs'

const SIZE = 100_000

async function timeOf(work: () => Promise<unknown>): Promise<number> {
  const start = performance.now()
  await work()
  return performance.now() - start
}

async function run() {
  await startSamplePage({ render: () => null })
  // There is no service to fetch the first memos from.
  DBUtil.hasFirstLoadEnded = async () => true
  const memos = makeMemos(SIZE)
  const rows = memos.map(({ content, created_at }) => ({ content, created_at: today(created_at * 1000) }))

  async function insert(some: typeof memos) {
    const bare = some.map(({ content, created_at }) => ({ content, created_at_long: created_at }))
    const { error } = await DBUtil.addMemosBatchForImport(bare)
    if (error) throw error
  }
  const firstHalfMs = await timeOf(() => insert(memos.slice(0, SIZE / 2)))

  let [last, pause] = [performance.now(), 0]
  function onProgress() {
    pause = Math.max(pause, performance.now() - last)
    last = performance.now()
  }
  const ms = await timeOf(async () => {
    const { imported } = await importLocally(rows, {
      resolveDuplicateStrategy: async () => 'all',
      onProgress,
    })
    if (imported < SIZE) throw new Error(`Only ${imported} rows were imported`)
  })
  const floorMs = firstHalfMs + (await timeOf(() => insert(memos.slice(SIZE / 2))))
  return [{ name: 'import of rows', size: SIZE, ms, floorMs, longestStandstillMs: Math.round(pause) }]
}

run().then(
  (measures) => fetch('/result', { method: 'POST', body: JSON.stringify(measures) }),
  (error) => fetch('/failed', { method: 'POST', body: `${error}\n${error.stack}` }),
)
