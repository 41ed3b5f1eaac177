import type { Page } from 'playwright-core'
import { afterAll, afterEach, beforeAll, expect, test } from 'vitest'
import { findFaults } from '../support/accessibility'
import { type SamplesBrowser, startSamples } from './samplesPage'

let samples: SamplesBrowser
let page: Page
beforeAll(async () => (samples = await startSamples()))
afterAll(() => samples.close())
afterEach(() => page.context().close())

/** No surface moves: what is pressed is there, or gone, at once. */
const STILL = { reducedMotion: 'reduce' } as const

/** Names of what is open, from the page upwards, as the eye sees them. */
const openSurfaces = () =>
  page.evaluate(() =>
    [...document.querySelectorAll<HTMLElement>('[data-kovra-layer-root], .base-menu, .el-popper')]
      .filter((element) => element.getClientRects().length > 0)
      .sort((a, b) => Number(a.style.zIndex) - Number(b.style.zIndex))
      .map((element) => element.dataset.kovraLayerRoot ?? (element.matches('.base-menu') ? 'menu' : 'popup')),
  )
const focused = () =>
  page.evaluate(() => {
    const element = document.activeElement
    return element?.getAttribute('aria-label') ?? element?.textContent?.trim() ?? ''
  })
const press = (name: string, place = page.locator('body')) =>
  place.getByRole('button', { name, exact: true }).last().click()
const expectOpen = (...surfaces: string[]) => expect.poll(openSurfaces).toEqual(surfaces)

test('surfaces lie in the order of their opening, and Escape closes one at a time from the top', async () => {
  page = await samples.open('', STILL)
  const sheet = page.locator('.sheet')
  await press('Sheet')
  await expectOpen('sheet')
  await press('Modal', sheet)
  await expectOpen('sheet', 'modal')
  await page.keyboard.press('Escape')
  await press('Frame', sheet)
  await expectOpen('sheet', 'global-modal')
  await press('Question', page.locator('.globalModal'))
  await expectOpen('sheet', 'global-modal', 'message-box')

  for (const left of [['sheet', 'global-modal'], ['sheet'], []]) {
    await page.keyboard.press('Escape')
    await expectOpen(...left)
  }
  expect(await focused()).toBe('Sheet')

  // A question that was once open leaves nothing that later surfaces would disappear behind.
  await press('Sheet')
  await press('Question', sheet)
  await expectOpen('sheet', 'message-box')
  await page.keyboard.press('Escape')
  await press('Dialog', sheet)
  await expectOpen('sheet', 'dialog')
})

test('pop-ups lie above the surface they belong to, and take Escape first', async () => {
  page = await samples.open('', STILL)
  await press('Sheet')
  await press('Modal', page.locator('.sheet'))
  await page.locator('.modal .el-select').click()
  await expectOpen('sheet', 'modal', 'popup')
  await page.getByRole('option', { name: '信纸' }).click()
  await expectOpen('sheet', 'modal')
  // The select keeps the focus: the next Escape is for the window around it all the same.
  await page.keyboard.press('Escape')
  await expectOpen('sheet')

  await page.locator('.sheet').getByRole('combobox', { name: '日期' }).click()
  await expectOpen('sheet', 'popup')
  await page.keyboard.press('Escape')
  await expectOpen('sheet')
  await page.locator('.sheet').getByRole('button', { name: 'Tooltip' }).hover()
  await expectOpen('sheet', 'popup')
})

test('a menu works by keys alone, and a question from it gives the focus back to its button', async () => {
  page = await samples.open('', STILL)
  await page.getByRole('button', { name: '更多', exact: true }).focus()
  await page.keyboard.press('Enter')
  await expect.poll(focused).toBe('分享')
  await page.keyboard.press('ArrowUp')
  expect(await focused()).toBe('删除')
  await page.keyboard.press('ArrowUp')
  await page.keyboard.press('ArrowRight')
  await expect.poll(focused).toBe('复制链接')
  await page.keyboard.press('Escape')
  expect(await focused()).toBe('更多')
  await page.keyboard.press('ArrowDown')
  await page.keyboard.press('Enter')

  // What was typed for a text answers no question. Nothing is destroyed by who only presses on.
  await expectOpen('message-box')
  await page.keyboard.type('a word and\n')
  await expectOpen('message-box')
  await page.keyboard.press('Tab')
  expect(await focused()).toBe('取消')
  await page.keyboard.press('Enter')
  await expectOpen()
  expect(await focused()).toBe('更多')
})

test('Tab stays inside the surface on top, and reaches the snackbar', async () => {
  page = await samples.open('', STILL)
  await press('Sheet')
  await press('Snackbar', page.locator('.sheet'))
  const visited = new Set<string>()
  for (let step = 0; step < 24; step++) {
    await page.keyboard.press('Tab')
    const place = await page.evaluate(
      () => document.activeElement?.closest('.sheet, .snackbar-container')?.className ?? 'outside',
    )
    visited.add(place.split(' ')[0] ?? '')
  }
  expect([...visited].sort()).toEqual(['sheet', 'snackbar-container'])

  // A view behind that finishes loading does not take the focus.
  await page.locator('.sheet').getByRole('button', { name: 'Question' }).focus()
  await page.evaluate(() => document.querySelector<HTMLElement>('.samples-theme')?.focus())
  expect(await focused()).toBe('Question')
})

test('Enter and Escape that belong to an input method reach no surface', async () => {
  page = await samples.open('', STILL)
  await press('Prompt')
  const input = page.locator('.message-box input')
  await input.fill('读书')
  const typed = (key: string) =>
    input.evaluate((element, pressed) => {
      for (const composing of [{ isComposing: true }, { keyCode: 229 }])
        element.dispatchEvent(new KeyboardEvent('keydown', { key: pressed, bubbles: true, ...composing }))
    }, key)
  await typed('Enter')
  await typed('Escape')
  await expectOpen('message-box')
  await page.keyboard.press('Enter')
  await expectOpen()
  await expect.poll(() => page.locator('.snackbar-message').textContent()).toBe('已改名为“读书”')
})

test('a double click opens a question and neither closes nor answers it', async () => {
  page = await samples.open('', STILL)
  await page.getByRole('button', { name: 'Question', exact: true }).last().dblclick()
  await expectOpen('message-box')
  await page.keyboard.type('a word and\n')
  await expectOpen('message-box')
})

test('text selected across the edge of a surface does not close it; a click beside it does', async () => {
  page = await samples.open('', STILL)
  await press('Dialog')
  const box = (await page.locator('.dialog-container').boundingBox())!
  await page.mouse.move(box.x + 40, box.y + 60)
  await page.mouse.down()
  await page.mouse.move(20, 20)
  await page.mouse.up()
  await expectOpen('dialog')
  await page.mouse.click(20, 20)
  await expectOpen()
})

test('with motion the surfaces come and go as well, also when they are hurried', async () => {
  page = await samples.open()
  await press('Sheet')
  await page.keyboard.press('Escape')
  await expectOpen()
  await press('Sheet')
  await press('Question', page.locator('.sheet'))
  await page.keyboard.press('Escape')
  await page.keyboard.press('Escape')
  await expectOpen()
  expect(await focused()).toBe('Sheet')
})

test.each(['light', 'dark'])('every piece speaks and has contrast, %s', async (theme) => {
  page = await samples.open(`?theme=${theme}`, STILL)
  expect(await findFaults(page)).toEqual([])
  for (const name of ['更多', 'Sheet', 'Dialog', 'Modal', 'Frame', 'Question', 'Prompt']) {
    await page.getByRole('button', { name, exact: true }).first().click()
    expect(await findFaults(page, '[data-kovra-layer-root], .base-menu'), name).toEqual([])
    await page.keyboard.press('Escape')
    await expectOpen()
  }
})
