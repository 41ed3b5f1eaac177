import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { consentToAi } from '../support/ai'
import { setUpJourneys } from '../support/journey'
import { memosOnSubjects } from './subjects'

const journey = setUpJourneys()

/** Clicks along a spiral until a dot answers. */
async function pickSomeDot(page: Page): Promise<string> {
  const { width, height } = page.viewportSize()!
  const preview = page.locator('.map-preview')
  for (let step = 0; !(await preview.count()); step++)
    await page.mouse.click(width / 2 + Math.cos(step) * step * 6, height / 2 + Math.sin(step) * step * 4)
  return preview.locator('.memo-text').innerText()
}

test.each([true, false])(
  'a map is made, shows a memo and becomes a poster (WebGL: %s)',
  async (hasWebGl) => {
    await consentToAi(journey.service, journey.email)
    const memos = memosOnSubjects(140)
    const page = await journey.open(memos)
    await page.evaluate((hasWebGl) => {
      if (!hasWebGl) {
        const getContext = Reflect.get(HTMLCanvasElement.prototype, 'getContext') as (kind: string) => unknown
        Object.assign(HTMLCanvasElement.prototype, {
          getContext(kind: string) {
            return kind === '2d' ? getContext.call(this, kind) : null
          },
        })
      }
    }, hasWebGl)
    await page.locator('.user-menu-trigger').click()
    await page.getByText(/认知地图|Cognitive Map/).click()
    await page.locator('.cognitive-map .status button').click()
    await page.locator('.view-controls').waitFor()
    expect(await page.locator('.compass').count()).toBe(hasWebGl ? 1 : 0)

    await page.locator('.view-controls button').first().click()
    await page.locator('.level', { hasText: hasWebGl ? '115%' : /1(0[1-9]|1\d)%/ }).waitFor()
    expect(memos.map(({ content }) => content)).toContain(`<p>${(await pickSomeDot(page)).trim()}</p>`)

    await page.locator('.timeline input').fill('0')
    await page.locator('.timeline button').click()
    await expect.poll(() => page.locator('.timeline input').inputValue(), { timeout: 60_000 }).toBe('140')

    await page.locator('.live-map .toolbars button').last().click()
    const sizeOfPoster = () =>
      page
        .locator('.poster-preview img')
        .evaluate((image: HTMLImageElement) => [image.naturalWidth, image.naturalHeight])
    await expect.poll(sizeOfPoster, { timeout: 30_000 }).toEqual([2160, 2880])
    await page.keyboard.press('Escape')
    await page.locator('.poster-preview').waitFor({ state: 'detached' })
    await page.keyboard.press('Escape')
    await page.locator('.map-preview').waitFor({ state: 'detached' })
    expect(await page.locator('.live-map').count()).toBe(1)
    await page.keyboard.press('Escape')
    await page.locator('.cognitive-map').waitFor({ state: 'detached' })
  },
  180_000,
)
