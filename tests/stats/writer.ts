/** An account with memos at the edges of days, months and years, and a page of it in a time zone of its own. */
import type { Page } from 'playwright-core'
import type { ControlMemo } from '../../service/control/memos'
import type { TestPages } from '../support/pages'
import type { TestService } from '../support/service'

/** The first and the last second of days in New York (two of them of 23 and 25 hours) and in Shanghai. */
const EDGES = [
  '2025-01-01T00:00:00-05:00',
  '2025-03-09T00:00:00-05:00',
  '2025-03-09T23:59:59-04:00',
  '2025-03-10T00:00:00-04:00',
  '2025-03-31T23:59:59-04:00',
  '2025-11-02T00:00:00-04:00',
  '2025-11-02T23:59:59-05:00',
  '2025-12-31T23:59:59-05:00',
  '2025-01-01T00:00:00+08:00',
  '2025-03-31T23:59:59+08:00',
  '2025-12-31T23:59:59+08:00',
]
const TIMES = [
  ...EDGES,
  ...Array.from({ length: 24 }, (_, day) => `2025-06-${String(day + 1).padStart(2, '0')}T12:00:00Z`),
]

const WRITTEN = TIMES.map((time, index) => ({
  time,
  text: `#跑步/晨跑 原来慢一点才能跑得更远${'啊'.repeat(index)}。`,
}))

/** The plain count: what was written in a year, a month or a day, on the clocks of a zone. */
export function countIn(period: string, timeZone: string) {
  const dayOf = (time: string) => new Date(time).toLocaleDateString('sv', { timeZone })
  const memos = WRITTEN.filter(({ time }) => dayOf(time).startsWith(period))
  return {
    memos: memos.length,
    characters: memos.reduce((sum, { text }) => sum + text.length, 0),
    days: new Set(memos.map(({ time }) => dayOf(time))).size,
  }
}

let accounts = 0

export async function addWriter(service: TestService, more: ControlMemo[] = []): Promise<string> {
  const email = `writer${++accounts}@example.org`
  await service.addAccount({ email, name: '安娜', created_at: '2024-12-01T00:00:00Z' })
  await service.addMemos(email, [
    ...WRITTEN.map(({ time, text }) => ({ content: `<p>${text}</p>`, created_at: time })),
    { content: '<p>deleted</p>', created_at: '2025-03-09T12:00:00Z', deleted_at: true },
    ...more,
  ])
  return email
}

/** The home page, once all memos are there. */
export async function openWriter(
  service: TestService,
  pages: TestPages,
  timezoneId: string,
  more: ControlMemo[] = [],
): Promise<Page> {
  const context = await pages.browser.newContext({ timezoneId, reducedMotion: 'reduce' })
  // The list of what a page has loaded is full after 250 entries.
  await context.addInitScript(() => performance.setResourceTimingBufferSize(10_000))
  const page = await pages.openAs(await addWriter(service, more), await context.newPage())
  await page.getByRole('button', { name: `${WRITTEN.length + more.length} 笔记`, exact: true }).waitFor()
  return page
}

/** Runs in a page: the size of the shared picture against that of its card, and how many colours it has. */
export async function measurePicture() {
  const picture = document.querySelector<HTMLImageElement>('img.share-card')!
  await picture.decode()
  const { naturalWidth: width, naturalHeight: height } = picture
  const canvas = Object.assign(document.createElement('canvas'), { width, height }).getContext('2d')!
  canvas.drawImage(picture, 0, 0)
  const pixels = new Uint32Array(canvas.getImageData(0, 0, width, height).data.buffer)
  const areas = new Map<number, number>()
  for (const pixel of pixels) areas.set(pixel, (areas.get(pixel) ?? 0) + 1)
  const hex = (pixel: number) =>
    [0, 8, 16].map((shift) => ((pixel >> shift) & 255).toString(16).padStart(2, '0')).join('')
  return {
    scale: [width / picture.offsetWidth, height / picture.offsetHeight],
    colours: [...areas].filter(([, area]) => area > 200).map(([pixel]) => `#${hex(pixel)}`),
  }
}
