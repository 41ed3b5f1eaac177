/** The page that shows the interface kit, in a real browser. */
import { mkdtemp, rm } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join, resolve } from 'node:path'
import type { BrowserContextOptions, Page } from 'playwright-core'
import { launchChromium } from '../support/chromium'
import { build, preview } from 'vite'

export interface SamplesBrowser {
  address: string
  open(query?: string, options?: BrowserContextOptions): Promise<Page>
  close(): Promise<void>
}

export async function startSamples(): Promise<SamplesBrowser> {
  const folder = await mkdtemp(join(tmpdir(), 'kovra-samples-'))
  const project = resolve(import.meta.dirname, '../..')
  const common = { configFile: join(project, 'vite.config.ts'), logLevel: 'error' } as const
  process.env.KOVRA_SAMPLES = '1'
  await build({ ...common, build: { outDir: folder, minify: false } })
  const server = await preview({
    ...common,
    build: { outDir: folder },
    preview: { host: '127.0.0.1', port: 0 },
  })
  const address = server.resolvedUrls?.local[0] ?? ''
  const browser = await launchChromium()
  return {
    address,
    async open(query = '', options = {}) {
      const context = await browser.newContext({ viewport: { width: 1280, height: 800 }, ...options })
      const page = await context.newPage()
      await page.goto(`${address}samples.html${query}`)
      return page
    },
    async close() {
      await browser.close()
      await server.close()
      await rm(folder, { recursive: true, force: true })
    },
  }
}
