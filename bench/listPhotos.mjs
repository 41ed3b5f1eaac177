// Scrolls a list of memos with nine photos of a phone each, in the client's own window: how long the page is held up, beside
// the same list without its photos, and how much memory the page's process takes.
import { readdirSync, readFileSync } from 'node:fs'
import sharp from 'sharp'
import { build } from '../scripts/build.mjs'
import { load } from './modules.mjs'

const EMAIL = 'ana@example.org'
const MEMOS = 24
const PHOTOS_EACH = 9
const ROUNDS = 3

/** Twelve megapixels with the noise that every camera adds, some megabytes. */
function takePhoto(number) {
  /** @type {import('sharp').Noise} */
  const noise = { type: 'gaussian', mean: 128, sigma: 12 }
  const tint = { r: (number * 97) % 256, g: (number * 57) % 256, b: (number * 31) % 256 }
  return sharp({ create: { width: 4000, height: 3000, channels: 3, background: '#000', noise } })
    .tint(tint)
    .withMetadata({ orientation: number % 2 ? 6 : 1 })
    .jpeg({ quality: 90 })
    .toBuffer()
}

/** Runs in the page: the longest time in which nothing else had its turn while the list was scrolled. */
async function scrollThrough() {
  const list = /** @type {HTMLElement} */ (document.querySelector('.home-scroller'))
  const frame = () => new Promise(requestAnimationFrame)
  list.scrollTop = 0
  for (let rest = 0; rest < 10; rest++) await frame()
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
  for (let step = 0; step < 50; step++) {
    list.scrollTop += 100
    await frame()
  }
  port1.close()
  return longest
}

/** @param {boolean} areShown Runs in the page. */
function showPhotos(areShown) {
  const style = document.querySelector('#bench') ?? document.head.appendChild(document.createElement('style'))
  style.id = 'bench'
  style.textContent = areShown ? '' : '.memo-pictures img { display: none !important }'
}

const statusOf = (id) => {
  try {
    return readFileSync(`/proc/${id}/status`, 'utf8')
  } catch {
    return ''
  }
}

/** The most memory that a page's process below this one has taken, in megabytes. */
function mostMemory() {
  const parents = new Map()
  for (const id of readdirSync('/proc').filter((name) => /^\d+$/.test(name)))
    parents.set(id, /^PPid:\s+(\d+)/m.exec(statusOf(id))?.[1])
  const isOurs = (id) => !!id && (id === String(process.pid) || isOurs(parents.get(id)))
  const pages = [...parents.keys()].filter(
    (id) => isOurs(id) && /^Name:\s+WebKitWebProces/.test(statusOf(id)),
  )
  return Math.max(...pages.map((id) => Number(/^VmHWM:\s+(\d+)/m.exec(statusOf(id))?.[1]) / 1024))
}

const middleOf = (times) => times.sort((a, b) => a - b)[times.length >> 1]

export async function measurePhotos(report) {
  await build()
  const [{ startDesktop, signInDesktop }, { startTestService }, { until }, { uploaderTo }] =
    await Promise.all(
      ['support/desktop', 'support/service', 'support/processes', 'sharing/account'].map((name) =>
        load(`tests/${name}.ts`),
      ),
    )
  const service = await startTestService()
  const desktop = await startDesktop({ service })
  try {
    await service.addAccount({ email: EMAIL })
    const upload = await uploaderTo(service, EMAIL)
    const { access_token } = await service.signIn(EMAIL)
    const photos = []
    for (let number = 0; number < PHOTOS_EACH; number++) photos.push(await takePhoto(number))
    for (let memo = 0; memo < MEMOS; memo++) {
      const file_ids = []
      for (const photo of photos)
        file_ids.push(await upload(`${memo}-${file_ids.length}.jpg`, 'image/jpeg', photo))
      await service.call('POST', '/api/v2/memo', { content: `<p>Day ${memo}</p>`, file_ids }, access_token)
    }
    const page = await signInDesktop(desktop, service, EMAIL)
    await until('the photos', () =>
      page.run(() => !!document.querySelector('.memo-pictures img')).catch(() => false),
    )
    const times = { photos: [], text: [] }
    for (let round = 0; round < ROUNDS; round++)
      for (const kind of ['photos', 'text']) {
        await page.run(showPhotos, kind === 'photos')
        times[kind].push(await page.run(scrollThrough))
      }
    const [ms, floorMs] = [times.photos, times.text].map((all) => Math.round(middleOf(all)))
    report({
      name: 'longest task while scrolling a list, nine photos a memo',
      engine: 'webkit',
      size: MEMOS,
      ms,
      floorMs,
      ratio: Math.round((ms / floorMs) * 100) / 100,
      megabytes: Math.round(mostMemory()),
    })
  } finally {
    await desktop.stop()
    await service.close()
  }
}
