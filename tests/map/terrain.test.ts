import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { consentToAi } from '../support/ai'
import { setUpJourneys } from '../support/journey'
import { computeMap, memosOnSubjects } from './subjects'

const journey = setUpJourneys()
const memos = memosOnSubjects(42)

async function openMap(): Promise<Page> {
  await consentToAi(journey.service, journey.email)
  const page = await journey.open(memos)
  await page.emulateMedia({ reducedMotion: 'reduce' })
  await computeMap(journey.service, journey.email)
  await page.getByText(memos.at(-1)!.content.slice(3, -4)).waitFor()
  await page.goto(`${journey.pages.address}/#/mine?source=starmap`)
  await page.reload()
  await page.locator('.compass').waitFor()
  return page
}

/** Where WebGL paints the dot of a memo: the middle of what changes when the timeline reaches it. */
const paintedAt = (page: Page, index: number) =>
  page.evaluate(async (index) => {
    const slider = document.querySelector<HTMLInputElement>('.timeline input')!
    const ground = document.querySelector<HTMLCanvasElement>('.layers canvas')!
    const { width, height } = ground
    async function pixelsWith(count: number) {
      slider.value = String(count)
      slider.dispatchEvent(new Event('input'))
      await new Promise(requestAnimationFrame)
      const context = new OffscreenCanvas(width, height).getContext('2d')!
      context.drawImage(ground, 0, 0)
      return context.getImageData(0, 0, width, height).data
    }
    const [without, shown] = [await pixelsWith(index), await pixelsWith(index + 1)]
    await pixelsWith(Number(slider.max))
    let [x, y, count] = [0, 0, 0]
    for (let at = 0; at < width * height; at++)
      if (without[at * 4] !== shown[at * 4])
        [x, y, count] = [x + (at % width) + 0.5, y + Math.floor(at / width) + 0.5, count + 1]
    const isInReach = count && document.elementFromPoint(x / count, y / count)?.closest('.layers')
    return isInReach ? { x: x / count, y: y / count } : null
  }, index)

async function drag(page: Page, selector: string, from: [number, number], to: [number, number]) {
  const { x, y, width, height } = (await page.locator(selector).boundingBox())!
  await page.mouse.move(x + width / 2 + from[0], y + height / 2 + from[1])
  await page.mouse.down()
  await page.mouse.move(x + width / 2 + to[0], y + height / 2 + to[1])
  await page.mouse.up()
}

test('a click shows the memo of the dot that is painted there, at any tilt, bearing and zoom', async () => {
  const page = await openMap()
  // On a busy machine a real press can last too long for a click.
  const tap = (spot: { x: number; y: number }) =>
    page.locator('.layers').evaluate((layers, { x, y }) => {
      const events = ['pointerdown', 'pointerup'].map(
        (type) => new PointerEvent(type, { clientX: x, clientY: y }),
      )
      for (const event of events) layers.dispatchEvent(event)
    }, spot)
  async function expectHits() {
    let hits = 0
    for (let index = 0; index < memos.length && hits < 2; index++) {
      const spot = await paintedAt(page, index)
      if (!spot) continue
      await tap(spot)
      expect(`<p>${(await page.locator('.map-preview .memo-text').innerText()).trim()}</p>`).toBe(
        memos[index]!.content,
      )
      await page.locator('.map-preview header button').click()
      hits++
    }
    expect(hits).toBe(2)
  }

  await drag(page, '.compass', [0, -15], [12, 12])
  await drag(page, '.tilt', [0, 0], [0, -90])
  await page.locator('.compass[data-bearing="135"]').waitFor()
  await page.locator('.tilt[aria-valuenow="100"]').waitFor()
  await expectHits()

  await drag(page, '.tilt', [0, 0], [0, 14])
  await page.locator('.compass').click()
  await page.locator('.compass[data-bearing="0"]').waitFor()
  await page.locator('.layers').dblclick({ position: { x: 400, y: 300 } })
  await page.getByText('150%').waitFor()
  await expectHits()

  await page.getByRole('button', { name: '2D' }).click()
  await expectHits()
}, 240_000)
