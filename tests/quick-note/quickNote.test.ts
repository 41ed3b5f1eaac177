/** Writing a memo in the quick-note window of the real client, with real keys. */
import { execFile } from 'node:child_process'
import { mkdtemp, rm } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { promisify } from 'node:util'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { projectFolder } from '../support/build'
import { signInDesktop, startDesktop, type TestDesktop } from '../support/desktop'
import { choose } from '../support/nativeJourney'
import { startTestService, type TestService } from '../support/service'
import type { Page } from '../support/webDriver'

const ANA = 'ana@example.org'
const TRAY = /#\/tray/

let service: TestService
let serviceFolder: string
let desktop: TestDesktop

const noteWindow = (isOpen: boolean) =>
  desktop.window('quick-note', ({ state }) => state.isVisible === isOpen && state.isFocused === isOpen)
const noteText = async () => (await (await desktop.page(TRAY)).text('.editor-text'))?.trim()
const memosInList = async () =>
  (await desktop.page()).run(() =>
    [...document.querySelectorAll('.home-scroller .memo-text:not(.editor-text)')].map((memo) =>
      memo.textContent.trim(),
    ),
  )
const serviceMemos = async () => (await service.memos(ANA)).map(({ content }) => content)

const canSend = (page: Page) => page.run(() => !!document.querySelector('.editor-send:enabled'))

async function write(text: string) {
  await desktop.display.press('ctrl+shift+n')
  await noteWindow(true)
  await desktop.display.type(text)
  await expect.poll(noteText).toContain(text)
}

beforeAll(async () => {
  serviceFolder = await mkdtemp(join(tmpdir(), 'kovra-service-'))
  service = await startTestService({ folder: serviceFolder })
  await service.addAccount({ email: ANA, name: 'Ana' })
  desktop = await startDesktop({ service })
  await signInDesktop(desktop, service, ANA)
  await desktop.page(TRAY)
  await (await desktop.page()).tellHost('setNewNoteCloseAfterPublish', true)
})

afterAll(async () => {
  await desktop?.stop()
  await service?.close()
  await rm(serviceFolder, { recursive: true, force: true })
})

test('a note written over another program stands on top in the main window, and reaches the service', async () => {
  await write('buy')
  const page = await desktop.page(TRAY)
  for (const word of [' some', ' milk']) {
    // The window is pinned, and then let go again.
    await page.click('[aria-pressed]')
    await desktop.display.type(word)
  }
  await expect.poll(noteText).toBe('buy some milk')
  await desktop.display.press('ctrl+Return')
  await noteWindow(false)
  await expect.poll(memosInList).toEqual(['buy some milk'])
  await expect.poll(serviceMemos).toEqual(['<p>buy some milk</p>'])
})

test('Escape puts the window away with what is written in it, and whoever signs out is led back to that', async () => {
  await write('half a thought')
  // Behind the main window, it first comes forward again.
  await desktop.display.press('ctrl+shift+o')
  await desktop.window('quick-note', ({ state }) => state.isVisible && !state.isFocused)
  await desktop.display.press('ctrl+shift+n')
  await noteWindow(true)
  await desktop.display.press('Escape')
  await noteWindow(false)
  // Signing out would lose it, and leads back to it.
  const main = await desktop.page()
  await main.click('.user-menu-trigger')
  await choose(main, '退出')
  await choose(main, '继续写')
  await noteWindow(true)
  await desktop.display.type(', and the rest')
  await expect.poll(noteText).toBe('half a thought, and the rest')
  await desktop.display.press('ctrl+Return')
  await noteWindow(false)
  await expect.poll(memosInList).toEqual(['half a thought, and the rest', 'buy some milk'])
})

test('a text begun in the main window moves to a window of its own', async () => {
  const main = await desktop.page()
  await main.click('.editor-text')
  const mainText = async () => (await main.text('.editor-text'))?.trim()
  await desktop.display.type('moving out')
  await expect.poll(mainText).toBe('moving out')
  await main.click('[data-testid=editor-detach-btn]')
  await noteWindow(true)
  await expect.poll(noteText).toBe('moving out')
  await expect.poll(mainText).toBe('')
  await desktop.display.press('ctrl+Return')
  await noteWindow(false)
  await expect.poll(async () => (await memosInList())[0]).toBe('moving out')
})

test('a window that its keys have hidden while the page was busy takes the first letter of the next note', async () => {
  await desktop.display.press('ctrl+shift+n')
  await noteWindow(true)
  const note = await desktop.page(TRAY)
  await note.keepBusy(400, 60)
  await desktop.display.press('ctrl+shift+n')
  await noteWindow(false)
  await write('next')
  await desktop.display.press('ctrl+Return')
  await noteWindow(false)
})

test('whoever carries the window by its head goes on writing where they were', async () => {
  await write('one')
  const place = async () => (await desktop.window('quick-note')).state.bounds
  const { x, y, width } = await place()
  const over = (right: number, down: number) => ['mousemove', String(x + right), String(y + down)]
  const carry = [over(width / 2, 24), ['mousedown', '1'], over(170, 60), over(150, 100), ['mouseup', '1']]
  await desktop.display.command('xdotool', ...carry.flatMap((step) => [...step, 'sleep', '0.3']))
  await expect.poll(place).not.toMatchObject({ x, y })
  await desktop.display.type(' two')
  await expect.poll(noteText).toBe('one two')

  // A tap is over before the window could follow the pointer.
  const { x: left, y: top } = await place()
  const tap = ['mousemove', `${left + width / 2}`, `${top + 24}`, 'click', '1']
  await promisify(execFile)('xdotool', tap, { env: desktop.display.environment })
  await desktop.display.type(' three')
  await expect.poll(noteText).toBe('one two three')
  await desktop.display.press('ctrl+Return')
  await noteWindow(false)
})

test('a click at the edge, right after a word, leaves the window as it is', async () => {
  await write('')
  const page = await desktop.page(TRAY)
  const { bounds } = (await noteWindow(true)).state
  await page.keepBusy(1500)
  await desktop.display.type('word')
  // The first click waits for the page.
  for (const fromRight of [100, 2]) {
    const place = [bounds.x + bounds.width - fromRight, bounds.y + 100].map(String)
    await desktop.display.command('xdotool', 'mousemove', ...place, 'click', '1')
  }
  await expect.poll(noteText).toContain('word')
  await desktop.display.command('xdotool', 'mousemove_relative', '30', '0', 'sleep', '0.5')
  expect((await noteWindow(true)).state.bounds).toEqual(bounds)
  await desktop.display.press('ctrl+a', 'BackSpace', 'Escape')
  await noteWindow(false)
})

test('words after a click are kept, also where the window is hidden while its page is behind', async () => {
  await write('')
  const page = await desktop.page(TRAY)
  const { x, y } = (await noteWindow(true)).state.bounds
  await page.keepBusy(4000)
  await desktop.display.type('one')
  await desktop.display.command('xdotool', 'mousemove', `${x + 100}`, `${y + 100}`, 'click', '1')
  await desktop.display.type(' two')
  await desktop.display.press('ctrl+shift+n')
  await noteWindow(false)
  await expect.poll(noteText).toBe('one two')
  await write('')
  await desktop.display.press('ctrl+a', 'BackSpace', 'Escape')
  await noteWindow(false)
})

test('a note with a picture, moved and sent without a connection just before the client is killed, is not lost', async () => {
  const { port } = new URL(service.address)
  await service.close()
  const main = await desktop.page()
  await main.click('.editor-text')
  await desktop.display.type('the icon')
  await main.type('.editor input[type=file]', join(projectFolder, 'web/public/icons/icon.png'))
  await expect.poll(() => canSend(main)).toBe(true)
  await main.click('.editor-text')
  await main.click('[data-testid=editor-detach-btn]')
  await noteWindow(true)
  const note = await desktop.page(TRAY)
  await expect.poll(() => canSend(note)).toBe(true)
  expect(await note.run(() => document.querySelectorAll('.editor img').length)).toBe(1)
  await desktop.display.press('ctrl+Return')
  await desktop.client.stop('SIGKILL')
  await desktop.restart()
  await expect.poll(async () => (await memosInList())[0]).toBe('the icon')
  await expect.poll(noteText).toBe('')
  service = await startTestService({ folder: serviceFolder, port: Number(port) })
  await expect.poll(serviceMemos, { timeout: 30_000 }).toContain('<p>the icon</p>')
  const sent = (await service.memos(ANA)).find(({ content }) => content.includes('icon'))
  expect(sent?.files).toHaveLength(1)
})

test('a note written while the main page dies is there when it comes back', async () => {
  await write('call Ben')
  await desktop.ask('page.crash', { window: (await desktop.window('main')).id })
  await desktop.display.press('ctrl+Return')
  await noteWindow(false)
  // WebDriver is of no use any more once a page has died.
  await expect.poll(serviceMemos).toContain('<p>call Ben</p>')
})
