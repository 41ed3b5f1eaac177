/**
 * The measured page: the client's search results. The floor is a bare scan of texts that are in memory, plus the time
 * that the same page takes to paint all memos.
 */
import { getCurrentInstance, h } from 'vue'
import { createMemoryHistory, createRouter } from 'vue-router'
import { DBUtil, type MemoRecord } from '@web/data'
import SearchPage from '@web/search/results/SearchPage.vue'
import '@web/shell/home/home.css'
import { usePageRouter } from '@web/shell/router/pageRouter'
import { startSamplePage } from '@web/shell/samplePage'
import { openDatabase, run } from './dataFloor'
import { makeMemos } from './dataMemos.mjs'

/**
 * Entering the memos takes 20 awaited batches of 5,000.
 */
const SIZE = 100_000
const BATCH = 5000
/**
 * With nine rounds the middle one, at index 9 >> 1 = 4, is a time that was really measured.
 */
const ROUNDS = 9
/**
 * writeMemos puts this word into the memos' texts, so the search for it has the most cards to
 * find.
 */
const IN_EVERY_MEMO = 'daily'
const WORDS = {
  'a Chinese word': '会议',
  'an English word': 'meeting',
  'a word of every memo': IN_EVERY_MEMO,
}
const COLUMN = 'display: flex; flex-direction: column; height: 100vh'

const Page = {
  setup() {
    // The route takes any address and renders nothing: the search page is drawn by the render
    // function below, not by a router view.
    const routes = [{ path: '/:any*', component: { render: () => null } }]
    const router = createRouter({ history: createMemoryHistory(), routes })
    getCurrentInstance()!.appContext.app.use(router)
    usePageRouter(router)
    return () => h('main', { class: 'main-container', style: COLUMN }, h(SearchPage))
  },
}

async function writeMemos() {
  // With a text as its pattern, replace changes the first `</p>` alone, so the added word ends the
  // first paragraph.
  const memos = makeMemos(SIZE).map(({ content, created_at }) => ({
    content: content.replace('</p>', ` ${IN_EVERY_MEMO}</p>`),
    created_at: String(created_at),
    created_at_long: created_at,
  }))
  for (let start = 0; start < SIZE; start += BATCH)
    await DBUtil.addMemosBatchForImport(memos.slice(start, start + BATCH))
}

const frame = () => new Promise(requestAnimationFrame)
/**
 * Sorts the given list in place, so the order of the rounds is lost afterwards.
 */
const middleOf = (times: number[]) => times.sort((a, b) => a - b)[times.length >> 1]!

async function time(action: () => unknown): Promise<number> {
  const start = performance.now()
  await action()
  return performance.now() - start
}

/** The time from Enter until the frame with the cards, or the one without any, is painted. */
async function search(text: string, findsMemos = true): Promise<number> {
  // Setting the value from code fires no event, so the input event is sent by hand for the page to
  // notice the text.
  const box = document.querySelector<HTMLInputElement>('[role=searchbox]')!
  box.value = text
  box.dispatchEvent(new Event('input'))
  // Ten frames pass before the clock starts, so what the typing sets off in them is not counted.
  for (let rest = 0; rest < 10; rest++) await frame()
  return time(async () => {
    box.dispatchEvent(new KeyboardEvent('keydown', { key: 'Enter' }))
    // At least one frame passes before the first look. Cards that are already there end the wait
    // at once when cards are expected, so a caller that wants a true time has to clear them first.
    do await frame()
    while (!!document.querySelector('.memo-card') !== findsMemos)
    // A frame callback runs before its frame is painted; the timer after it lets the painting
    // count too.
    await new Promise((painted) => setTimeout(painted))
  })
}

/**
 * The search without results takes the old cards away. Otherwise the wait in search would end with
 * the cards of the round before.
 */
async function searchAfresh(text: string): Promise<number> {
  await search('nothing-has-this', false)
  return search(text)
}

async function readTexts(): Promise<string[]> {
  const database = await openDatabase('kovra')
  const memos = await run<MemoRecord[]>(database.transaction('memos').objectStore('memos').getAll())
  database.close()
  return memos.map(({ content }) => content)
}

/** A page loads the texts with its first search. Until the answer comes it shows the newest memos. */
async function searchFirst(): Promise<{ first: number; all: number }> {
  // The newest memos are on show before this search, so search() returns with their cards. The
  // loop after it therefore looks for the word itself in the first card.
  const word = WORDS['a Chinese word']
  const isAnswered = () => document.querySelector('.memo-card')?.textContent?.includes(word)
  for (let isShown = false; !isShown; isShown = !!document.querySelector('.memo-card')) await frame()
  // This clock starts before the typing, so the ten frames of rest in search() are part of both
  // times.
  const start = performance.now()
  await search(word)
  while (!isAnswered()) await frame()
  const first = performance.now() - start
  // Without `isPartEnough` it waits for the rest.
  await DBUtil.getMemos({ search: word, limit: 1 })
  return { first, all: performance.now() - start }
}

async function measure() {
  await startSamplePage(Page)
  // The first load only writes the memos and reloads. Session storage and the database outlast
  // that, while what the page held in memory is gone, so the second load measures a true first
  // search.
  if (!sessionStorage.getItem('written')) {
    await writeMemos()
    sessionStorage.setItem('written', '1')
    return location.reload()
  }
  const firstSearch = await searchFirst()
  let texts: string[] = []
  // One read serves twice: its time is the floor of the first search, and its texts stay in memory
  // for the scans below.
  const readMs = await time(async () => (texts = await readTexts()))
  const measures = [
    {
      name: 'the first search after a start, first answers',
      size: SIZE,
      ms: firstSearch.first,
      floorMs: readMs,
    },
    { name: 'the first search after a start, all answers', size: SIZE, ms: firstSearch.all, floorMs: readMs },
  ]
  for (const [name, word] of Object.entries(WORDS)) {
    const times = { search: [] as number[], floor: [] as number[] }
    for (let round = 0; round < ROUNDS; round++) {
      times.search.push(await searchAfresh(word))
      // The floor adds two times: with 10 ms for the scan and 50 ms for the page of an empty
      // search it is 60 ms.
      const scanMs = await time(() => texts.filter((text) => text.includes(word)).length)
      times.floor.push(scanMs + (await searchAfresh('')))
    }
    // The two middles are taken apart from each other, so they may come from different rounds.
    const [ms, floorMs] = [middleOf(times.search), middleOf(times.floor)]
    measures.push({ name: `a search for ${name}`, size: SIZE, ms, floorMs })
  }
  await fetch('/result', { method: 'POST', body: JSON.stringify(measures) })
}

measure().catch((error) => fetch('/failed', { method: 'POST', body: `${error}\n${error.stack}` }))
