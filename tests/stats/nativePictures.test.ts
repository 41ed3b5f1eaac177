import { afterAll, expect, test } from 'vitest'
import { signInDesktop, startDesktop, type TestDesktop } from '../support/desktop'
import { until } from '../support/processes'
import { startTestService, type TestService } from '../support/service'
import { addWriter, measurePicture } from './writer'

let service: TestService
let desktop: TestDesktop
afterAll(async () => {
  await desktop?.stop()
  await service?.close()
})

test('the client’s own web view makes every shared picture, in its size and with its charts', async () => {
  service = await startTestService()
  desktop = await startDesktop({ service })
  await signInDesktop(desktop, service, await addWriter(service, [{ content: '<p>today</p>' }]))
  const page = await desktop.page()

  /** Presses the first of these that holds the text, once there is one. */
  const press = (selector: string, text = '') =>
    until(selector, () =>
      page.run(
        (selector, text) => {
          const all = [...document.querySelectorAll<HTMLElement>(`${selector}:not(:disabled)`)]
          const found = all.find(({ textContent }) => textContent?.includes(text))
          found?.click()
          return Boolean(found)
        },
        selector,
        text,
      ),
    )
  async function expectPicture(scale: number, colour: string) {
    await expect
      .poll(() => page.run(measurePicture), { timeout: 60_000, interval: 500 })
      .toMatchObject({ scale: [scale, scale], colours: expect.arrayContaining([colour]) })
  }
  const closeCard = () => press('.share-dialog .modal-head button')

  await press('.counter', '36')
  await press('.calendar-wrapper header button')
  await expectPicture(2, '#475446')
  await closeCard()
  await press('.choices button', '年')
  await press('.summary-year[aria-label="2025"] .share')
  // The foot of the bars of the memos.
  await expectPicture(2, '#5984f7')
  await closeCard()

  await press('.summary-year button', '年度洞察')
  await press('.reserve-page button')
  await until('the last page', async () => {
    await page.run(() => document.querySelector<HTMLElement>('[aria-label="下一页"]')?.click())
    return page.text('.summary-page')
  })
  await press('.summary-page button', '保存图片分享')
  await expectPicture(3, '#6ccd98')
  await press('.annual-report-sheet-container .corner button')

  await press('.periods .more')
  await press('.stat-card:nth-child(1) .share')
  await expectPicture(2, '#55bb8e')
  await closeCard()
  await press('.stat-card:nth-child(2) .share')
  await expectPicture(2, '#3d3d3d')
  expect(
    await page.run(() => {
      const edgeOf = (selector: string) => document.querySelector(selector)!.getBoundingClientRect().right
      return edgeOf('.live .half svg') - edgeOf('.live .half')
    }),
    'the newest week lies on the card',
  ).toBeCloseTo(0, 0)
}, 300_000)
