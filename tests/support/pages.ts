/** The built pages in a real browser, in front of a service of the test's own. */
import { spawnSync } from 'node:child_process'
import { readFile } from 'node:fs/promises'
import { createServer, type IncomingMessage, type ServerResponse } from 'node:http'
import type { AddressInfo } from 'node:net'
import { extname, join, resolve, sep } from 'node:path'
import { chromium, type Browser, type Page } from 'playwright-core'
import { LOCAL_SIGNING_SECRET, preparePage } from '@common/pages/configuration'

const project = resolve(import.meta.dirname, '../..')
const folder = join(project, 'dist/web')

const CONTENT_TYPES: Record<string, string> = {
  '.html': 'text/html; charset=utf-8',
  '.js': 'text/javascript',
  '.css': 'text/css',
  '.svg': 'image/svg+xml',
  '.woff2': 'font/woff2',
  '.wasm': 'application/wasm',
}

export interface TestPages {
  /** "http://127.0.0.1:4611" */
  address: string
  browser: Browser
  /** A page of a browser profile of its own, as another person's machine has it. */
  open(path?: string): Promise<Page>
  close(): Promise<void>
}

/** Serves the pages, and hands requests to the service on: so a page may call its own origin alone. */
export async function startTestPages(service: { address: string }): Promise<TestPages> {
  const built = spawnSync('node', ['scripts/build.mjs', 'web'], { cwd: project, encoding: 'utf8' })
  if (built.status !== 0) throw new Error(`The pages could not be built:\n${built.stderr}`)

  const server = createServer((request, response) => {
    const path = (request.url ?? '/').split('?')[0] ?? '/'
    const isPage = path === '/' || path.startsWith('/index.html') || path.startsWith('/assets/')
    const answer = isPage ? sendFile(path, response) : passOn(request, response, service.address)
    answer.catch((error: Error) => response.destroy(error))
  })
  await new Promise<void>((done) => server.listen(0, '127.0.0.1', done))
  const address = `http://127.0.0.1:${(server.address() as AddressInfo).port}`

  async function sendFile(path: string, response: ServerResponse) {
    const file = resolve(folder, path.startsWith('/assets/') ? `.${path}` : 'index.html')
    if (!file.startsWith(folder + sep)) throw new Error(`${path} leads out of the pages`)
    const type = CONTENT_TYPES[extname(file)] ?? 'application/octet-stream'
    response.setHeader('content-type', type)
    const content = await readFile(file)
    const configuration = {
      serviceAddress: address,
      signingSecret: LOCAL_SIGNING_SECRET,
      syncSpacing: { v1: 0, v2: 0 },
    }
    response.end(extname(file) === '.html' ? preparePage(content.toString(), configuration) : content)
  }

  const browser = await chromium.launch({ executablePath: '/usr/bin/chromium', args: ['--no-sandbox'] })
  return {
    address,
    browser,
    async open(path = '/') {
      const context = await browser.newContext()
      const page = await context.newPage()
      await page.goto(address + path)
      return page
    },
    async close() {
      await browser.close()
      server.closeAllConnections()
      await new Promise((done) => server.close(done))
    },
  }
}

async function passOn(request: IncomingMessage, response: ServerResponse, service: string): Promise<void> {
  const chunks: Buffer[] = []
  for await (const chunk of request) chunks.push(chunk as Buffer)
  const { host: _host, origin: _origin, connection: _connection, ...headers } = request.headers
  const answer = await fetch(service + request.url, {
    method: request.method,
    headers: headers as Record<string, string>,
    body: chunks.length > 0 ? Buffer.concat(chunks) : undefined,
  })
  response.writeHead(answer.status, { 'content-type': answer.headers.get('content-type') ?? '' })
  response.end(Buffer.from(await answer.arrayBuffer()))
}
