/**
 * The measured page: the client's own memo list on a local database of 10,000 memos. The floor is such text in bare
 * paragraphs, as much as is scrolled through, in the same way.
 */
import { h, shallowRef, type VNode } from 'vue'
import { DBUtil, type MemoRecord } from '@web/data'
import MemoList from '@web/lists/home/MemoList.vue'
import LongList from '@web/lists/rows/LongList.vue'
import { Memo } from '@web/memo'
import '@web/shell/home/home.css'
import { startSamplePage } from '@web/shell/samplePage'
import { makeMemos } from './dataMemos.mjs'

const SIZE = 10_000
const ROUNDS = 3
/** A quick turn of the wheel moves the list this far from frame to frame. */
const STEP_PX = 200
const STEPS = 50
/** Enough to scroll through. */
const BARE_SIZE = 200

const COLUMN = 'display: flex; flex-direction: column; height: 100vh'

const frame = () => new Promise(requestAnimationFrame)
const texts = makeMemos(SIZE)

/** How long the page was held up at most while it did this. */
async function longestTask(action: () => Promise<void>): Promise<number> {
  const { port1, port2 } = new MessageChannel()
  let last = performance.now()
  let longest = 0
  port1.onmessage = () => {
    const now = performance.now()
    longest = Math.max(longest, now - last)
    last = now
    port2.postMessage(null)
  }
  port2.postMessage(null)
  await action()
  port1.close()
  return longest
}

async function scroll(element: Element) {
  for (let count = 0; count < STEPS; count++) {
    element.scrollTop += STEP_PX
    await frame()
  }
}

function bareList(): HTMLElement {
  const list = document.createElement('div')
  list.style.cssText = 'position: fixed; inset: 0; overflow: auto; line-height: 1.8; background: white'
  list.innerHTML = texts
    .slice(0, BARE_SIZE)
    .map(({ content }) => content)
    .join('')
  return list
}

const middleOf = (times: number[]) => times.sort((a, b) => a - b)[times.length >> 1]!

/** In turns with the bare list: machines are noisy, and only times that were taken side by side can be compared. */
async function measure(name: string, bare: HTMLElement, depth: number) {
  const times = { list: [] as number[], bare: [] as number[] }
  for (let round = 0; round < ROUNDS; round++)
    for (const kind of ['bare', 'list'] as const) {
      if (kind === 'bare') document.body.append(bare)
      else bare.remove()
      const element = kind === 'list' ? document.querySelector('.home-scroller')! : bare
      element.scrollTop = kind === 'list' ? element.scrollHeight * depth : 0
      for (let rest = 0; rest < 10; rest++) await frame()
      times[kind].push(await longestTask(() => scroll(element)))
    }
  return {
    name: `longest task while scrolling a list, ${name}`,
    size: SIZE,
    ms: middleOf(times.list),
    floorMs: middleOf(times.bare),
  }
}

/** What the page shows: the list of the client, which loads memos as it is scrolled, or one that has them all. */
const view = shallowRef<() => VNode>()

async function run() {
  await DBUtil.addMemosBatchForImport(
    texts.map(({ content, created_at }) => ({
      content,
      created_at: String(created_at),
      created_at_long: created_at,
    })),
  )
  const bare = bareList()
  const { memos } = await DBUtil.getMemos()
  const show = async (list: () => VNode) => {
    view.value = list
    while (!document.querySelector('.memo-card')) await frame()
  }

  await show(() => h(MemoList))
  const measures = [await measure('loading its memos', bare, 0)]
  await show(() =>
    h(LongList<MemoRecord>, { rows: memos, keyOf: ({ id }) => id }, ({ row }: { row: MemoRecord }) =>
      h(Memo, { memo: row }),
    ),
  )
  for (const depth of [0.5, 0.97])
    measures.push(await measure(`${Math.round(depth * 100)} % down`, bare, depth))
  return measures
}

void startSamplePage({ render: () => h('main', { class: 'main-container', style: COLUMN }, view.value?.()) })
run().then(
  (measures) => fetch('/result', { method: 'POST', body: JSON.stringify(measures) }),
  (error) => fetch('/failed', { method: 'POST', body: `${error}\n${error.stack}` }),
)
