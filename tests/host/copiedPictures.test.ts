/** What the menu of a picture copies and saves is the whole picture, wherever the page shows it. */
import { readdir, readFile } from 'node:fs/promises'
import { join } from 'node:path'
import sharp from 'sharp'
import { expect, test } from 'vitest'
import { uploaderTo } from '../sharing/account'
import { openClientAs, serviceWith } from '../support/nativeJourney'
import { chooseFromMenu } from '../support/pointer'
import { until } from '../support/processes'

const ANA = 'ana@example.org'
const LARGE = { width: 1600, height: 1200, channels: 3, background: '#c04020' } as const

test('photos are copied upright and saved as they are, from the list and without the service', async () => {
  const service = await serviceWith({ email: ANA })
  const upload = await uploaderTo(service, ANA)
  const turned = Buffer.from(
    await sharp({ create: LARGE }).withMetadata({ orientation: 6 }).jpeg().toBuffer(),
  )
  const webp = Buffer.from(
    await sharp({ create: { ...LARGE, width: 1000 } })
      .webp()
      .toBuffer(),
  )
  const file_ids = [
    await upload('turned.jpg', 'image/jpeg', turned),
    await upload('other.webp', 'image/webp', webp),
  ]
  const { access_token } = await service.signIn(ANA)
  await service.call('POST', '/api/v2/memo', { content: '<p>photos</p>', file_ids }, access_token)
  const { desktop, page } = await openClientAs(service, ANA)
  const { display } = desktop

  async function choose(selector: string, label: string) {
    const { x, y } = await until(selector, () =>
      page.run((selector) => {
        const picture = document.querySelector<HTMLImageElement>(selector)
        if (!picture?.naturalWidth) return null
        const { left, top, width, height } = picture.getBoundingClientRect()
        return { x: left + width / 2, y: top + height / 2 }
      }, selector),
    )
    const { bounds } = (await desktop.window('main')).state
    await chooseFromMenu(desktop, { x: bounds.x + x, y: bounds.y + y }, label)
  }
  /** Width and height of the copied picture. */
  async function copied() {
    const file = join(display.home, 'copied.png')
    const paste = `xclip -selection clipboard -o -t image/png > ${file}`
    await display.command('sh', '-c', paste).catch(() => {})
    const { width, height } = await sharp(await readFile(file)).metadata()
    return [width, height]
  }
  const tile = (place: number) => `.memo-image-thumb-wrap:nth-child(${place}) img`

  await choose(tile(1), '复制图片')
  await expect.poll(copied).toEqual([1200, 1600])
  await choose(tile(2), '复制图片')
  await expect.poll(copied).toEqual([1000, 1200])
  const saved = join(display.home, 'saved')
  await desktop.ask('files.answer', [saved])
  await choose(tile(2), '保存图片')
  await expect.poll(() => readFile(`${saved}.webp`).catch(() => null)).toEqual(webp)

  await page.run((selector) => document.querySelector<HTMLElement>(selector)!.click(), tile(1))
  await until('the picture', () =>
    page.run(
      () => document.querySelector<HTMLImageElement>('.viewer-picture:last-of-type')?.naturalWidth === 1200,
    ),
  )
  // The client fetches a copy of its own once the page has shown the picture.
  await until('the kept picture', async () => {
    const names = await readdir(display.home, { recursive: true })
    const kept = names
      .filter((name) => name.endsWith('.webp'))
      .map((name) => readFile(join(display.home, name)))
    return (await Promise.all(kept)).some((file) => file.equals(turned))
  })
  await service.fail({ path: '.*', times: 1000, action: 'drop' })
  await choose('.viewer-picture:last-of-type', '复制图片')
  await expect.poll(copied).toEqual([1200, 1600])
}, 180_000)
