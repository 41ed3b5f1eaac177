// Opens `bench/NAME.html` in each engine, and reports what it posts to "/result".
import { mkdtemp, readFile, rm } from 'node:fs/promises'
import { createServer } from 'node:http'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { projectFolder } from '../scripts/prepare.mjs'
import { ENGINES, listenLocally } from './engines.mjs'

const TYPES = { js: 'text/javascript', css: 'text/css', html: 'text/html' }

async function buildPage(name, outDir) {
  process.env.NODE_ENV = 'production'
  const { build, loadConfigFromFile } = await import('vite')
  const { config } = await loadConfigFromFile(
    { command: 'build', mode: 'production' },
    join(projectFolder, 'vite.config.ts'),
  )
  // The page is built with the client's own options, and only the root, the output and the entry
  // are its own. `configFile: false` keeps Vite from looking for a config by itself, as the loaded
  // one is already spread in here.
  await build({
    ...config,
    configFile: false,
    root: join(projectFolder, 'bench'),
    logLevel: 'warn',
    worker: { format: 'es' },
    build: {
      ...config.build,
      outDir,
      rolldownOptions: { ...config.build.rolldownOptions, input: join(projectFolder, `bench/${name}.html`) },
    },
  })
}

/** `requests` are other addresses that the page may post to, with what the view then does. */
async function servePage(name, folder, requests) {
  let finish, fail, view
  const result = new Promise((resolve, reject) => ([finish, fail] = [resolve, reject]))
  const server = createServer(async (request, response) => {
    if (request.method === 'POST') {
      const body = Buffer.concat(await request.toArray()).toString()
      // The page's `fetch` is answered only after the view has done its part, so the page can wait
      // for that. An address without an entry just gets an empty answer.
      await requests[request.url]?.(view)
      response.end()
      if (request.url === '/result') finish(JSON.parse(body))
      if (request.url === '/failed') fail(new Error(body))
      return
    }
    // Whatever isn't an asset gets the page itself, so "/" leads to "/map.html" for the map. A
    // missing asset ends as a 404.
    const path = request.url.startsWith('/assets/') ? request.url : `/${name}.html`
    const content = await readFile(join(folder, path)).catch(() => null)
    // Only a page that shares its process with nobody gets exact times.
    response.writeHead(content ? 200 : 404, {
      'content-type': TYPES[path.split('.').at(-1)] ?? 'application/octet-stream',
      'cross-origin-opener-policy': 'same-origin',
      'cross-origin-embedder-policy': 'require-corp',
    })
    response.end(content)
  })
  return {
    address: `${await listenLocally(server)}/`,
    result,
    use: (opened) => (view = opened),
    // Connections that are kept alive would hold up the closing, so they are cut first.
    close: () => (server.closeAllConnections(), server.close()),
  }
}

const round = (value) => Math.round(value * 100) / 100

/**
 * The page is built once for all engines, but each engine gets a server and an empty folder of its
 * own. A time of 30 ms over a floor of 20 ms is reported as a ratio of 1.5.
 */
export async function measurePage(name, { engines, report, requests = {} }) {
  const pagesFolder = join(projectFolder, `dist/bench-${name}`)
  await buildPage(name, pagesFolder)
  for (const engine of engines) {
    const folder = await mkdtemp(join(tmpdir(), 'kovra-bench-'))
    const page = await servePage(name, pagesFolder, requests)
    const view = await ENGINES[engine](page.address, folder)
    page.use(view)
    try {
      // A failure that the page posted is thrown here. Further fields of a measure, such as
      // `longestStandstillMs`, are passed on unrounded.
      for (const { name, size, ms, floorMs, ...more } of await page.result)
        report({
          name,
          engine,
          size,
          ms: round(ms),
          floorMs: round(floorMs),
          ratio: round(ms / floorMs),
          ...more,
        })
    } finally {
      // The view was given the folder, so it is closed before the folder is removed, also after a
      // failure.
      await view.close()
      page.close()
      await rm(folder, { recursive: true, force: true, maxRetries: 5 })
    }
  }
}
