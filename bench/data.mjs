// Measures the local data in a real page: `node bench/data.mjs --sizes 1000,10000 --engines chromium,webkit`.
import { mkdtemp, readFile, rm } from 'node:fs/promises'
import { createServer } from 'node:http'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { parseArgs } from 'node:util'
import { build as buildPrograms } from '../scripts/build.mjs'
import { projectFolder } from '../scripts/prepare.mjs'
import { ended, listeningAddress, startProgram } from '../scripts/programs.mjs'
import { makeMemos } from './dataMemos.mjs'
import { ENGINES, listenLocally } from './engines.mjs'

const EMAIL = 'bench@example.org'
const pagesFolder = join(projectFolder, 'dist/bench')

/**
 * Vite writes the page and its scripts to dist/bench, emptied first, and servePage reads them from
 * there. The aliases let the page import the client's own modules under the same names as the
 * client does.
 */
async function buildPage() {
  const { build } = await import('vite')
  await build({
    configFile: false,
    root: join(projectFolder, 'bench'),
    logLevel: 'warn',
    resolve: { alias: { '@common': join(projectFolder, 'common'), '@web': join(projectFolder, 'web') } },
    worker: { format: 'es' },
    build: {
      outDir: pagesFolder,
      emptyOutDir: true,
      target: 'safari16',
      rolldownOptions: { input: join(projectFolder, 'bench/data.html') },
    },
  })
}

/**
 * Call this before startFilledService and servePage: the first starts the built service program,
 * the second answers with the files of the built page.
 */
export async function prepareBench() {
  await buildPrograms(['service'])
  await buildPage()
}

const post = async (address, body) => {
  const answer = await fetch(address, { method: 'POST', body: JSON.stringify(body) })
  if (!answer.ok) throw new Error(`${address}: ${await answer.text()}`)
  return answer.json()
}

/**
 * Port 0 lets the system choose a free port, so the address is known only once the program
 * listens. The account must exist before memos are sent, as they are filed under its email.
 */
export async function startFilledService(folder, size) {
  const program = startProgram('service', ['--port', '0', '--data', folder, '--control'])
  const address = await listeningAddress(program)
  const control = (path, body) => post(`${address}/_control/${path}`, body)
  await control('accounts', { email: EMAIL, name: 'Bench' })
  const memos = makeMemos(size)
  // splice takes the memos out of the array, which ends the loop: 12,000 memos go in requests of
  // 5000, 5000 and 2000. With a size of 0 nothing is sent.
  while (memos.length) await control('memos', { email: EMAIL, memos: memos.splice(0, 5000) })
  return { address, control, stop: () => (program.kill(), ended(program)) }
}

/** Serves the page and tells it what to do, one step after another. */
export async function servePage(service, steps, onResult) {
  // The promise's two ends are taken out, because different requests settle it: '/next' when it
  // hands out 'end', '/failed' and any error in the server.
  let finish, fail
  const isDone = new Promise((resolve, reject) => ([finish, fail] = [resolve, reject]))
  const configuration = {
    serviceAddress: service.address,
    signingSecret: '6f1d0c5b9a7e4823b5c4d7e8f9012a3b',
    syncSpacing: { v1: 0, v2: 0 },
  }
  let name
  const answers = {
    '/next': async () => {
      // This empties the caller's array, so pass a fresh one. An 'end' within the list settles
      // isDone too, but the steps behind it remain for a page that is opened later. The name is
      // kept so that '/result' can tell onResult which step it belongs to.
      name = steps.shift() ?? 'end'
      if (name === 'end') finish()
      // A session is opened for the first pull alone; for other steps auth is false.
      return { name, auth: name === 'first pull' && (await service.control('session', { email: EMAIL })) }
    },
    '/result': async (body) => void (await onResult(JSON.parse(body), name)),
    '/change': () =>
      service.control('memos', { email: EMAIL, memos: [{ content: '<p>#work from another device</p>' }] }),
    '/failed': (body) => fail(new Error(body)),
  }
  const server = createServer(async (request, response) => {
    try {
      if (request.method === 'POST') {
        const chunks = []
        for await (const chunk of request) chunks.push(chunk)
        const answer = await answers[request.url](Buffer.concat(chunks).toString())
        response.setHeader('content-type', 'application/json')
        return response.end(JSON.stringify(answer ?? null))
      }
      // Whatever is not below /assets/ gets the page itself, so any path can be opened.
      const isPage = !request.url.startsWith('/assets/')
      const content = await readFile(join(pagesFolder, isPage ? 'data.html' : request.url))
      response.setHeader('content-type', isPage ? 'text/html' : 'text/javascript')
      // The configuration goes in right behind the opening head tag, ahead of the page's scripts,
      // so it is in the document when they run.
      const data = `<head><script type="application/json" id="kovra-configuration">${JSON.stringify(configuration)}</script>`
      response.end(isPage ? content.toString().replace('<head>', data) : content)
    } catch (error) {
      // A POST to a path without an entry in answers lands here as well. Rejecting isDone ends the
      // bench, which would otherwise wait for a page that cannot go on.
      response.destroy()
      fail(error)
    }
  })
  const address = await listenLocally(server)
  // The port is chosen when the server starts to listen, so the service can hear of the page's
  // address no earlier.
  await fetch(`${service.address}/_pages`, { method: 'POST', body: address })
  // Open connections are cut first, since close() alone waits for those still in use.
  return { address, isDone, close: () => (server.closeAllConnections(), server.close()) }
}

export const LISTS = ['first list', 'first list, bare']

export default async function measureData({ engines, sizes, report }) {
  await prepareBench()
  for (const size of sizes)
    for (const engine of engines) {
      const folder = await mkdtemp(join(tmpdir(), 'kovra-bench-'))
      const service = await startFilledService(join(folder, 'service'), size)
      const found = new Map()
      // The first pull fills the browser's database that the later steps read, so it must lead.
      // The two list steps alternate three times, which gives three times for each side.
      const steps = ['first pull', ...LISTS, ...LISTS, ...LISTS, 'warm']
      const page = await servePage(service, steps, (measures) => {
        for (const { name, ms, floorMs } of measures) {
          const times = found.get(name) ?? { ms: [], floorMs: [] }
          // A zero means "not measured here": the two list steps share one name, and each brings
          // one side of the comparison.
          if (ms) times.ms.push(ms)
          if (floorMs) times.floorMs.push(floorMs)
          found.set(name, times)
        }
      })
      const view = await ENGINES[engine](page.address, join(folder, 'profile'))
      try {
        await page.isDone
      } finally {
        await view.close()
        page.close()
        await service.stop()
        await rm(folder, { recursive: true, force: true, maxRetries: 5 })
      }
      for (const [name, times] of found) {
        // Takes the middle time, so one slow try does not count: of 9, 5 and 7 it is 7.
        const [ms, floorMs] = [times.ms, times.floorMs].map(
          (all) => all.sort((a, b) => a - b)[all.length >> 1],
        )
        const round = (value) => Math.round(value * 100) / 100
        report({ name, engine, size, ms: round(ms), floorMs: round(floorMs), ratio: round(ms / floorMs) })
      }
    }
}

// True when the file is run by itself; other benches import its functions without starting a
// measurement.
if (process.argv[1] === import.meta.filename) {
  const { values } = parseArgs({
    options: {
      engines: { type: 'string', default: 'webkit,chromium' },
      sizes: { type: 'string', default: '1000,10000,100000' },
    },
  })
  await measureData({
    engines: values.engines.split(','),
    sizes: values.sizes.split(',').map(Number),
    report: (line) => console.log(JSON.stringify(line)),
  })
}
