// Measures what a key costs in the editor, with real keys: `npm run bench -- editor`.
import { mkdtemp, readFile, rm } from 'node:fs/promises'
import { createServer } from 'node:http'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { projectFolder } from '../scripts/prepare.mjs'
import { ENGINES } from './engines.mjs'

const pagesFolder = join(projectFolder, 'dist/bench-editor')

async function buildPage() {
  process.env.NODE_ENV = 'production'
  const [{ build }, { default: vue }] = await Promise.all([import('vite'), import('@vitejs/plugin-vue')])
  await build({
    configFile: false,
    root: join(projectFolder, 'bench'),
    logLevel: 'warn',
    plugins: [vue()],
    resolve: { alias: { '@common': join(projectFolder, 'common'), '@web': join(projectFolder, 'web') } },
    build: {
      outDir: pagesFolder,
      emptyOutDir: true,
      target: 'safari16',
      rolldownOptions: { input: join(projectFolder, 'bench/editor.html') },
    },
  })
}

const TYPED = 'Words of a few letters each, written as fast as people do, until the end.'

const TYPES = { js: 'text/javascript', css: 'text/css', html: 'text/html' }

/** Serves the page, and waits for what it found. */
async function servePage() {
  let finish, fail, view
  const result = new Promise((resolve, reject) => ([finish, fail] = [resolve, reject]))
  const server = createServer(async (request, response) => {
    if (request.method === 'POST') {
      const body = Buffer.concat(await request.toArray()).toString()
      if (request.url === '/type') await view.type(TYPED)
      response.end()
      if (request.url === '/type') return
      return request.url === '/result' ? finish(JSON.parse(body)) : fail(new Error(body))
    }
    const path = request.url.startsWith('/assets/') ? request.url : '/editor.html'
    const content = await readFile(join(pagesFolder, path)).catch(() => null)
    // Only a page that shares its process with nobody gets exact times.
    response.writeHead(content ? 200 : 404, {
      'content-type': TYPES[path.split('.').at(-1)] ?? 'application/octet-stream',
      'cross-origin-opener-policy': 'same-origin',
      'cross-origin-embedder-policy': 'require-corp',
    })
    response.end(content)
  })
  await new Promise((done) => server.listen(0, '127.0.0.1', done))
  return {
    address: `http://127.0.0.1:${server.address().port}/`,
    result,
    use: (opened) => (view = opened),
    close: () => (server.closeAllConnections(), server.close()),
  }
}

export default async function measureEditor({ engines, report }) {
  await buildPage()
  for (const engine of engines) {
    const folder = await mkdtemp(join(tmpdir(), 'kovra-bench-'))
    const page = await servePage()
    const view = await ENGINES[engine](page.address, folder)
    page.use(view)
    try {
      const round = (value) => Math.round(value * 100) / 100
      for (const { name, size, ms, floorMs } of await page.result)
        report({
          name,
          engine,
          size,
          ms: round(ms),
          floorMs: round(floorMs),
          ratio: round(ms / floorMs),
        })
    } finally {
      await view.close()
      page.close()
      await rm(folder, { recursive: true, force: true, maxRetries: 5 })
    }
  }
}
