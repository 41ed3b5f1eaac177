/**
 * The measured page: the client's statistics page, opened before anything has read the memos. The floor is one bare
 * read of them all. Each round is a new page, since the first opening leaves an index behind.
 */
import { getCurrentInstance, h, ref } from 'vue'
import { createMemoryHistory, createRouter } from 'vue-router'
import { DBUtil } from '@web/data'
import { startSamplePage } from '@web/shell/samplePage'
import RecordStat from '@web/stats/page/RecordStat.vue'
import { openDatabase, run } from './dataFloor'
import { makeMemos } from './dataMemos.mjs'

const SIZE = 100_000
const BATCH = 5000
/**
 * The page loads four times: once to write the memos, then once for each round.
 */
const ROUNDS = 3

type Round = { ms: number; floorMs: number }

/**
 * While this is false the page renders nothing, so the sample page can start before the clock
 * does.
 */
const isShown = ref(false)
const Page = {
  setup() {
    const routes = [{ path: '/', component: { render: () => null } }]
    getCurrentInstance()!.appContext.app.use(createRouter({ history: createMemoryHistory(), routes }))
    return () => isShown.value && h(RecordStat)
  },
}

async function writeMemos() {
  const memos = makeMemos(SIZE).map(({ content, created_at }) => ({
    content,
    created_at: String(created_at),
    created_at_long: created_at,
  }))
  for (let start = 0; start < SIZE; start += BATCH)
    await DBUtil.addMemosBatchForImport(memos.slice(start, start + BATCH))
}

async function time(action: () => Promise<unknown>): Promise<number> {
  const start = performance.now()
  await action()
  return performance.now() - start
}

async function showFigures() {
  isShown.value = true
  // Two cards must have left their busy state; a card that is still loading doesn't count.
  while (document.querySelectorAll('.stat-card[aria-busy="false"]').length < 2)
    await new Promise(requestAnimationFrame)
}

async function readBare() {
  const database = await openDatabase('kovra')
  await run(database.transaction('memos').objectStore('memos').getAll())
  database.close()
}

/**
 * The list in session storage carries the state from load to load. Without it the memos are
 * written and an empty list is stored; each later load adds one round, and the third reports
 * instead of reloading.
 */
async function step() {
  await startSamplePage(Page)
  const rounds = JSON.parse(sessionStorage.getItem('rounds') ?? 'null') as Round[] | null
  // The order matters: the figures are timed first, so that the bare read has not yet touched the
  // memos.
  if (rounds) rounds.push({ ms: await time(showFigures), floorMs: await time(readBare) })
  else await writeMemos()
  if (rounds?.length !== ROUNDS) {
    sessionStorage.setItem('rounds', JSON.stringify(rounds ?? []))
    return location.reload()
  }
  // Sorted by ratio, the middle round is taken whole, so its two times belong together: of the
  // ratios 2, 3 and 5 it is the round with 3.
  const middle = rounds.sort((a, b) => a.ms / a.floorMs - b.ms / b.floorMs)[ROUNDS >> 1]
  const measures = [{ name: 'the statistics page shows its figures', size: SIZE, ...middle }]
  await fetch('/result', { method: 'POST', body: JSON.stringify(measures) })
}

step().catch((error) => fetch('/failed', { method: 'POST', body: `${error}\n${error.stack}` }))
