// How much memory the page needs for its memos, the search index included:
// `node bench/dataMemory.mjs --size 100000 --engine webkit`. The issue is the difference to a page without memos.
import { mkdtemp, readFile, readdir, rm } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { parseArgs } from 'node:util'
import { setTimeout as wait } from 'node:timers/promises'
import { prepareBench, servePage, startFilledService } from './data.mjs'
import { makeMemos } from './dataMemos.mjs'
import { ENGINES } from './engines.mjs'

/** Long enough for the engine to let go of what it read on the way. */
const SETTLE_MS = 20_000

const PAGE_PROCESS = { chromium: /--type=renderer/, webkit: /WebKitWebProcess/ }

const readProcess = (id, file) => readFile(`/proc/${id}/${file}`, 'utf8').catch(() => '')

/** The memory of the page's own processes below this one, in megabytes. */
async function pageMemory(engine) {
  const parents = new Map()
  for (const id of (await readdir('/proc')).filter((name) => /^\d+$/.test(name)))
    parents.set(id, /^PPid:\s+(\d+)/m.exec(await readProcess(id, 'status'))?.[1])
  const isOurs = (id) => !!id && (id === String(process.pid) || isOurs(parents.get(id)))
  let kilobytes = 0
  for (const id of [...parents.keys()].filter(isOurs))
    if (PAGE_PROCESS[engine].test(await readProcess(id, 'cmdline')))
      kilobytes += Number(/^Pss:\s+(\d+)/m.exec(await readProcess(id, 'smaps_rollup'))?.[1] ?? 0)
  return kilobytes / 1024
}

async function measure(engine, size) {
  const folder = await mkdtemp(join(tmpdir(), 'kovra-bench-'))
  const service = await startFilledService(join(folder, 'service'), size)
  const profile = join(folder, 'profile')
  let isReady
  const ready = new Promise((resolve) => (isReady = resolve))
  const pull = await servePage(
    service,
    ['first pull', 'end', 'memory'],
    (_, step) => step === 'memory' && isReady(),
  )
  const closePull = await ENGINES[engine](pull.address, profile)
  await pull.isDone
  await closePull()
  const close = await ENGINES[engine](pull.address, profile)
  await ready
  await wait(SETTLE_MS)
  const megabytes = await pageMemory(engine)
  await close()
  pull.close()
  await service.stop()
  await rm(folder, { recursive: true, force: true, maxRetries: 5 })
  return megabytes
}

const { values } = parseArgs({
  options: { engine: { type: 'string', default: 'webkit' }, size: { type: 'string', default: '100000' } },
})
const { engine } = values
const size = Number(values.size)
await prepareBench()
const empty = await measure(engine, 0)
const full = await measure(engine, size)
const texts = makeMemos(size).reduce((sum, { content }) => sum + Buffer.byteLength(content), 0) / 1024 / 1024
const round = (value) => Math.round(value * 100) / 100
console.log(
  JSON.stringify({
    name: 'memory',
    engine,
    size,
    megabytes: round(full - empty),
    textMegabytes: round(texts),
    ratio: round((full - empty) / texts),
  }),
)
