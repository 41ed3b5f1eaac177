/**
 * The measured page. It writes into the client's own editor, once with a memo of the longest length and once with
 * an empty one, in turns: machines are noisy, and only times that were taken side by side can be compared.
 */
import { h, ref } from 'vue'
import { KoEditor } from '@web/editor'
import { startSamplePage } from '@web/shell/samplePage'

const LONGEST = 30_000
const ROUNDS = 7
/** What the keys leave behind, so that no key is lost unseen. */
const TYPED_END = 'the end.'

const LINES = [
  '<p>把每周复盘改成三个问题：什么让我忘了时间？什么一拖再拖？ #产品/访谈 下周只做一件事的话，做哪件？</p>',
  '<p>Attention is not a resource to be spent but a place to be. You do not run out of it; you wander off.</p>',
  '<ol><li><p>早上不看消息</p></li><li><p>写完再<strong>整理</strong></p></li><li><p>周日把没用的删掉</p></li></ol>',
]

/** Like a long memo of a real user: paragraphs, lists and tags. */
function longMemo(): string {
  let html = ''
  for (let line = 0, length = 0; length < LONGEST - 200; line++) {
    const next = LINES[line % LINES.length]!
    html += next
    length += next.replace(/<[^>]*>/g, '').length
  }
  return html
}

const contents = { empty: '', long: longMemo(), 'one paragraph': `<p>${'字'.repeat(LONGEST - 200)}</p>` }
type Memo = keyof typeof contents

const shown = ref<{ memo: Memo; round: number }>()
void startSamplePage({
  render: () =>
    shown.value &&
    h(KoEditor, {
      key: `${shown.value.memo} ${shown.value.round}`,
      draftKey: `draft:${shown.value.memo} ${shown.value.round}`,
      initContent: contents[shown.value.memo],
      autoFocus: true,
    }),
})

const pause = (ms: number) => new Promise((done) => setTimeout(done, ms))

/** Takes the time of every key, from its first event to a page that could be painted. */
function timeKeys(text: HTMLElement): number[] {
  const times: number[] = []
  let start = 0
  const after = new MessageChannel()
  after.port1.onmessage = () => {
    void text.offsetHeight
    times.push(performance.now() - start)
  }
  text.addEventListener(
    'keydown',
    () => {
      start = performance.now()
      after.port2.postMessage(null)
    },
    true,
  )
  return times
}

async function measure(memo: Memo, round: number): Promise<number[]> {
  shown.value = { memo, round }
  await pause(500)
  const text = document.querySelector<HTMLElement>('.editor-text')!
  const times = timeKeys(text)
  await fetch('/type', { method: 'POST' })
  const isWritten = () => text.textContent!.endsWith(TYPED_END)
  // A busy machine may still be at it.
  for (let wait = 0; wait < 50 && !isWritten(); wait++) await pause(100)
  if (!isWritten()) throw new Error(`Keys were lost: ${text.textContent!.slice(-80)}`)
  // The first keys in a new document warm the code up.
  return times.slice(10)
}

const percentile = (times: number[], share: number) =>
  times.sort((a, b) => a - b)[Math.floor(times.length * share)]!

async function run() {
  // The 95th percentile of each round. Of the rounds the middle one counts: in others the machine was busy.
  const rounds = new Map<Memo, number[]>()
  for (let round = 0; round < ROUNDS; round++)
    for (const memo of Object.keys(contents) as Memo[])
      rounds.set(memo, [...(rounds.get(memo) ?? []), percentile(await measure(memo, round), 0.95)])
  const ms = (memo: Memo) => percentile(rounds.get(memo)!, 0.5)
  return (['long', 'one paragraph'] as const).map((memo) => ({
    name: `a key in the editor, ${memo === 'long' ? 'long memo' : memo}`,
    size: LONGEST,
    ms: ms(memo),
    floorMs: ms('empty'),
  }))
}

run().then(
  (measures) => fetch('/result', { method: 'POST', body: JSON.stringify(measures) }),
  (error) => fetch('/failed', { method: 'POST', body: `${error}\n${error.stack}` }),
)
