/** Starts the client: one window with the page in it. */
import { readFile } from 'node:fs/promises'
import { homedir } from 'node:os'
import { extname, join } from 'node:path'
import { LOCAL_SIGNING_SECRET, preparePage } from '@common/pages/configuration'
import { openLinuxDesktop } from './platform/linux'

const pagesFolder = join(import.meta.dirname, '..', 'web')
const userFolder = process.env.KOVRA_DATA ?? join(homedir(), '.local/share/kovra')
const configuration = {
  serviceAddress: process.env.KOVRA_SERVICE ?? 'http://127.0.0.1:4610',
  signingSecret: LOCAL_SIGNING_SECRET,
  syncSpacing: { v1: 0, v2: 0 },
}
const TYPES: Record<string, string> = {
  '.html': 'text/html',
  '.js': 'text/javascript',
  '.css': 'text/css',
  '.svg': 'image/svg+xml',
  '.woff2': 'font/woff2',
}

const desktop = await openLinuxDesktop({
  folders: { storage: join(userFolder, 'pages'), cache: join(userFolder, 'cache') },
})
desktop.session.serve('kovra', async ({ address }) => {
  const path = new URL(address.replace('kovra://.', 'http://pages')).pathname.replace(/\/$/, '')
  const headers = { 'content-type': TYPES[extname(path)] ?? '' }
  const file = join(pagesFolder, path)
  if (extname(path) !== '.html') return { status: 200, headers, body: { file } }
  return { status: 200, headers, body: preparePage(await readFile(file, 'utf8'), configuration) }
})
const window = desktop.createWindow({
  role: 'main',
  title: 'kovra',
  bounds: { width: 960, height: 800 },
  minimumSize: { width: 380, height: 260 },
  background: '#ffffff',
  hasMenu: true,
})
window.on('ready', () => window.show())
window.on('message', ({ channel, answer }) => {
  if (channel === 'get-network-status') answer?.(true)
})
window.on('close-request', () => void desktop.quit())
window.load('kovra://./index.html')
desktop.onLost((reason) => {
  console.error(reason)
  process.exitCode = 1
})
