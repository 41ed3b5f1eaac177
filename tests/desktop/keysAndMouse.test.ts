/** What only the client's own web view does with real keys and a real mouse. */
import { afterAll, beforeAll, expect, test } from 'vitest'
import { twoDigits } from '@common/numbers'
import { signInDesktop, startDesktop, type TestDesktop } from '../support/desktop'
import { mouseOver, placeOfText } from '../support/pointer'
import { until } from '../support/processes'
import { startTestService, type TestService } from '../support/service'
import type { Page } from '../support/webDriver'

const ANA = 'ana@example.org'
const EDITOR = '.ProseMirror'
const CARD = '.memo-card .memo-text'

let service: TestService
let desktop: TestDesktop
let page: Page
let mouse: Awaited<ReturnType<typeof mouseOver>>

const press = (...keys: string[]) => desktop.display.press(...keys)
const selected = () => page.run(() => String(getSelection()))

beforeAll(async () => {
  service = await startTestService()
  await service.addAccount({ email: ANA })
  const memos = Array.from({ length: 60 }, (_, minute) => ({
    content: `<p>memo ${minute}.</p>${'<p>more</p>'.repeat(6)}`,
    created_at: `2025-01-01 10:${twoDigits(minute)}:00`,
  }))
  await service.addMemos(ANA, memos)
  desktop = await startDesktop({ service })
  page = await signInDesktop(desktop, service, ANA)
  await until('the memos', async () => (await page.text(CARD))?.includes('memo 59.'))
  mouse = await mouseOver(desktop)
})
afterAll(async () => {
  await desktop?.stop()
  await service?.close()
})

test('keys scroll a list to its end and back, also when the card that was clicked has left the page', async () => {
  const list = () =>
    page.run(() => {
      const { scrollTop, scrollHeight, clientHeight } = document.querySelector('.long-list-scroller')!
      return { top: scrollTop, below: scrollHeight - clientHeight - scrollTop }
    })
  await mouse.click(await placeOfText(page, CARD, 'memo 59'))
  for (const key of ['Next', 'Next', 'Next', 'Next', 'space', 'Down']) {
    const { top } = await list()
    await press(key)
    await expect.poll(async () => (await list()).top).toBeGreaterThan(top)
  }
  await expect.poll(() => page.run(() => document.body.textContent.includes('memo 59.'))).toBe(false)
  await press('End')
  await expect.poll(() => page.run(() => document.body.textContent.includes('memo 0.'))).toBe(true)
  await expect.poll(async () => (await list()).below).toBeLessThan(1)
  await press('Home')
  await expect.poll(async () => (await list()).top).toBe(0)
})

test('dragged words move to their new place, and back with one step', async () => {
  const text = () => page.run(() => document.querySelector('.ProseMirror')!.textContent)
  await page.click(EDITOR)
  await desktop.display.type('one two three four')
  await expect.poll(text).toBe('one two three four')
  const word = await placeOfText(page, EDITOR, 'two ')
  await mouse.drag({ x: word.left, y: word.y }, { x: word.right, y: word.y })
  await expect.poll(selected).toBe('two ')
  const { left, y } = await placeOfText(page, EDITOR, 'four')
  await mouse.drag(word, { x: left + 1, y })
  await expect.poll(text).toBe('one three two four')
  await press('ctrl+z')
  await expect.poll(text).toBe('one two three four')
})

test('the border between the columns moves with each drag, selects nothing, and lets go', async () => {
  const border = () =>
    page.run(() => {
      const { left, width, top } = document.querySelector('.resize-handle')!.getBoundingClientRect()
      return { x: left + width / 2, y: top + 200 }
    })
  await mouse.click(await placeOfText(page, CARD, 'memo 59'))
  for (const way of [-20, 20, -20, 20]) {
    const from = await border()
    await mouse.drag(from, { x: from.x + way, y: from.y + 90 })
    await expect.poll(async () => (await border()).x).toBe(from.x + way)
    await mouse.click({ x: from.x + 200, y: from.y })
    expect((await border()).x).toBe(from.x + way)
    expect(await selected()).toBe('')
  }
})
