/** Writing in the real client on the keyboards of other countries, and in Chinese, which has no blanks between words. */
import { afterAll, beforeAll, beforeEach, expect, test } from 'vitest'
import { signInDesktop, startDesktop, type TestDesktop } from '../support/desktop'
import { choose } from '../support/nativeJourney'
import { until } from '../support/processes'
import { startTestService, type TestService } from '../support/service'
import type { Page } from '../support/webDriver'

const ANA = 'ana@example.org'
const NOTE = /#\/tray/
/** Keys by their codes: a layout changes what they write. The names are those of an American keyboard. */
const [DIGIT_7, W, Z, B, K, X, A, C, V] = ['16', '25', '52', '56', '45', '53', '38', '54', '55']

let service: TestService
let desktop: TestDesktop
let page: Page

const press = (...keys: string[]) => desktop.display.press(...keys)
const chooseLayouts = (layouts: string) => desktop.display.command('setxkbmap', layouts)
const textIn = (place: Page) => place.run(() => document.querySelector('.editor-text')!.textContent)
const markup = () =>
  page.run(() => document.querySelector('.editor-text')!.innerHTML.replace(/ [\w-]+="[^"]*"/g, ''))
const isSearching = () => page.run(() => !!document.activeElement?.closest('.search-box'))

beforeAll(async () => {
  service = await startTestService()
  await service.addAccount({ email: ANA, name: 'Ana' })
  await service.addMemos(ANA, [{ content: '<p>green tea #工作</p>' }])
  desktop = await startDesktop({ service })
  page = await signInDesktop(desktop, service, ANA)
  await until('the memo', async () => (await page.text('article'))?.includes('green tea'))
})
afterAll(async () => {
  await desktop?.stop()
  await service?.close()
})
beforeEach(async () => {
  await chooseLayouts('us')
  await desktop.window('main', ({ state }) => state.isFocused)
  await page.click('.editor-text')
  await press('ctrl+a', 'BackSpace')
  await expect.poll(() => textIn(page)).toBe('')
})

test('where Russian is written, keys with a letter write bold words, become new hotkeys and search', async () => {
  await chooseLayouts('ru,us')
  await press(`ctrl+${B}`, X)
  await expect.poll(markup).toBe('<p><strong>ч</strong></p>')
  for (const name of ['Ana', '设置', '快捷键']) await choose(page, name)
  await until('the hotkeys', () =>
    page.run(() => {
      const field = document.querySelector<HTMLElement>('.shortcut-key-input[aria-label^="回到首页"]')
      field?.click()
      return !!field
    }),
  )
  await press(`ctrl+alt+${K}`)
  await expect.poll(() => page.text('.shortcut-key-input[aria-label^="回到首页"]')).toBe('Ctrl+Alt+K')
  await press('Escape')
  await expect.poll(() => page.run(() => !!document.querySelector('[role=dialog]'))).toBe(false)
  await press(`ctrl+${K}`)
  await expect.poll(isSearching).toBe(true)
  await press('Escape')
})

test('Shift and Tab lead back out of the search, and close its suggestions', async () => {
  const isOpen = () => page.run(() => !!document.querySelector('[role=menuitem]'))
  await press(`ctrl+${K}`)
  await expect.poll(isOpen).toBe(true)
  await press('shift+Tab')
  await expect.poll(isOpen).toBe(false)
})

test('a keyboard without any Latin letters cuts, copies and pastes', async () => {
  await chooseLayouts('ru')
  await press(K, `ctrl+${A}`, `ctrl+${X}`)
  await expect.poll(() => textIn(page)).toBe('')
  await press(`ctrl+${V}`, `ctrl+${A}`, `ctrl+${C}`, 'End', `ctrl+${V}`)
  await expect.poll(() => textIn(page)).toBe('лл')
})

test('on a German keyboard, Shift and 7 make a list, and "/" outside a text leads back to it', async () => {
  await chooseLayouts('de')
  await press(X, `ctrl+shift+${DIGIT_7}`)
  await expect.poll(markup).toBe('<ol><li><p>x</p></li></ol>')
  await page.run(() => document.querySelector<HTMLElement>('.editor-text')!.blur())
  await press(`ctrl+shift+${DIGIT_7}`)
  await expect.poll(() => page.run(() => document.activeElement?.matches('.editor-text'))).toBe(true)
})

test('on a French keyboard, Ctrl+Z undoes in a quick note, and Ctrl+W closes it', async () => {
  await press('ctrl+shift+n')
  await desktop.window('quick-note', ({ state }) => state.isFocused)
  const note = await desktop.page(NOTE)
  await chooseLayouts('fr')
  await press(X)
  await expect.poll(() => textIn(note)).toBe('x')
  await press(`ctrl+${W}`)
  await expect.poll(() => textIn(note)).toBe('')
  await desktop.window('quick-note', ({ state }) => state.isFocused)
  await press(`ctrl+${Z}`)
  await desktop.window('quick-note', ({ state }) => !state.isVisible)
})

test('Enter begins a line right behind a composed word', async () => {
  // Any keyboard composes characters by their numbers.
  for (const number of ['725b', '5976', '86cb']) await press('ctrl+shift+u', ...number, 'space', 'Return')
  await expect.poll(markup).toBe('<p>牛</p><p>奶</p><p>蛋</p><p><br></p>')
})

test('"#" and "@" right behind a Chinese word or sign offer tags and memos', async () => {
  const isOffered = (words: string) =>
    expect.poll(() => page.text('[role=option]'), { timeout: 10_000 }).toContain(words)
  // The driver writes Chinese, for which no keyboard has keys.
  await page.type('.editor-text', '今天')
  await desktop.display.type('#')
  await isOffered('工作')
  await press('Return')
  await expect.poll(() => textIn(page)).toBe('今天#工作 ')
  await page.type('.editor-text', '看书，')
  await desktop.display.type('@')
  await isOffered('green tea')
  await press('Return')
  await expect.poll(() => textIn(page)).toMatch(/^今天#工作 看书，https?:\S+ $/)
  // No memo is meant here, so Enter begins a line.
  await page.type('.editor-text', '我')
  await desktop.display.type('@zz')
  await press('Return')
  await expect.poll(markup).toMatch(/我@zz<\/p><p>/)
})
