/**
 * The measured page: an export of all memos. The floor reads the same rows with bare indexed-database calls, and writes
 * as many bytes. Both end by reading their Blob, as whatever saves it must.
 */
import { DBUtil } from '@web/data'
import { buildExport } from '@web/sharing/export/archive/buildExport'
import { openMemoSource } from '@web/sharing/export/memoSource'
import { startSamplePage } from '@web/shell/samplePage'
import { makeMemos } from './dataMemos.mjs'

const SIZE = 100_000
const BATCH = 1000
const ROUNDS = 3

const resultOf = <Result>(request: IDBRequest<Result>) =>
  new Promise<Result>((resolve, reject) => {
    request.onsuccess = () => resolve(request.result)
    request.onerror = () => reject(request.error)
  })

/**
 * Reading the Blob in pieces of 4 MiB is part of the time, so work that was put off until the
 * bytes are needed counts too.
 */
async function timeOf(work: () => Promise<Blob>): Promise<{ ms: number; bytes: number }> {
  const start = performance.now()
  const blob = await work()
  for (let place = 0; place < blob.size; place += 1 << 22)
    await blob.slice(place, place + (1 << 22)).arrayBuffer()
  return { ms: performance.now() - start, bytes: blob.size }
}

/**
 * The padding follows each memo's text, so that the floor can write as many bytes as the export.
 * It opens the first database that the browser lists, so the client must have made its own before.
 */
async function bare(padding: string): Promise<Blob> {
  const [{ name = '' } = {}] = await indexedDB.databases()
  const database = await resultOf(indexedDB.open(name))
  const pieces: Blob[] = []
  for (let last = 0; ;) {
    const table = database.transaction('memos').objectStore('memos')
    const rows: { id: number; content: string }[] = await resultOf(
      table.getAll(IDBKeyRange.lowerBound(last, true), BATCH),
    )
    if (!rows.length) break
    // One Blob for each batch, so the joined texts need not all be held as one string.
    pieces.push(new Blob([rows.map(({ content }) => content + padding).join('')]))
    last = rows.at(-1)!.id
  }
  database.close()
  return new Blob(pieces)
}

async function exportAll(signal: AbortSignal, onProgress: (done: number) => void): Promise<Blob> {
  const source = await openMemoSource(null, signal)
  const options = {
    format: 'html',
    userName: 'Bench',
    signal,
    onProgress,
    // Packing counts as progress too, so it ends a standstill in the measurement below.
    onPacking: () => onProgress(SIZE),
  } as const
  return (await buildExport(source, options)).content
}

/** How long it goes on after a cancel in its middle. */
async function cancelTime(): Promise<number> {
  // The time of the cancel doubles as the mark that it has happened, so later progress does not
  // start it again. The abort comes in a task of its own, after the progress call has returned,
  // and the rejection it causes is expected.
  const stop = new AbortController()
  let cancelled = 0
  await exportAll(stop.signal, (done) => {
    if (done < SIZE / 2 || cancelled) return
    cancelled = performance.now()
    setTimeout(() => stop.abort())
  }).catch(() => undefined)
  return performance.now() - cancelled
}

const middleOf = (times: number[]) => times.sort((a, b) => a - b)[times.length >> 1]!

async function run() {
  await startSamplePage({ render: () => null })
  const texts = makeMemos(SIZE)
  for (let start = 0; start < SIZE; start += 5 * BATCH)
    await DBUtil.addMemosBatchForImport(
      texts.slice(start, start + 5 * BATCH).map(({ content, created_at }) => ({
        content,
        created_at: String(created_at),
        created_at_long: created_at,
      })),
    )
  // Without padding the size is that of the texts alone, which the rounds below subtract.
  const textBytes = (await bare('')).size

  const times = { ours: [] as number[], bare: [] as number[], pauses: [] as number[] }
  for (let round = 0; round < ROUNDS; round++) {
    // The longest time between two signs of progress, the wait for the first one included.
    let [last, pause] = [performance.now(), 0]
    const { ms, bytes } = await timeOf(() =>
      exportAll(new AbortController().signal, () => {
        pause = Math.max(pause, performance.now() - last)
        last = performance.now()
      }),
    )
    times.ours.push(ms)
    times.pauses.push(pause)
    // A space is one byte, so the surplus of the export is spread over the memos: 5,000,000 bytes
    // more make 50 spaces each. repeat() drops a fraction, which leaves the floor short by less
    // than one byte per memo.
    times.bare.push((await timeOf(() => bare(' '.repeat((bytes - textBytes) / SIZE)))).ms)
  }
  return [
    {
      name: 'export of all memos',
      size: SIZE,
      ms: middleOf(times.ours),
      floorMs: middleOf(times.bare),
      longestStandstillMs: Math.round(middleOf(times.pauses)),
      cancelMs: Math.round(await cancelTime()),
    },
  ]
}

// One of the two requests is sent in either case, so the bench hears of a failure instead of
// waiting for a result.
run().then(
  (measures) => fetch('/result', { method: 'POST', body: JSON.stringify(measures) }),
  (error) => fetch('/failed', { method: 'POST', body: `${error}\n${error.stack}` }),
)
