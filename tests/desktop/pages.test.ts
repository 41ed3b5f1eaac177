import { readFile, writeFile } from 'node:fs/promises'
import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import { join } from 'node:path'
import { afterAll, beforeAll, expect, onTestFinished, test } from 'vitest'
import { copyFrom } from '../support/clipboard'
import { startDesktop, type TestDesktop } from '../support/desktop'
import { dragFile } from '../support/dragFile'
import type { Page } from '../support/webDriver'

let desktop: TestDesktop
let page: Page

const onDesktop = (program: string, ...args: string[]) => desktop.display.command(program, ...args)
/** Moves the pointer to a place in the page. */
async function point(x: number, y: number): Promise<void> {
  const { bounds } = (await desktop.window('main')).state
  const titleBar = 20
  await onDesktop('xdotool', 'mousemove', `${bounds.x + x}`, `${bounds.y + titleBar + y}`)
}

beforeAll(async () => {
  desktop = await startDesktop()
  page = await desktop.page()
  await desktop.window('main', ({ state }) => state.isFocused)
  // A page of its own, with one thing to point at and what was given to it.
  await page.run(() => {
    document.body.innerHTML = `
      <textarea style="position: fixed; left: 0; top: 0; width: 300px; height: 100px">some text</textarea>
      <a style="position: fixed; left: 0; top: 200px" href="https://example.com/">a link</a>`
    const askForFiles = (event: Event) => {
      event.preventDefault()
      const question = -Math.random()
      document.addEventListener('kovra:from-bridge', async (answer) => {
        const message = JSON.parse((answer as CustomEvent<string>).detail)
        if (message.question !== question) return
        for (const { name, type, address } of message.value) {
          const { byteLength } = await (await fetch(address)).arrayBuffer()
          document.body.dataset.given = `${event.type} ${name} ${type} ${byteLength}`
        }
      })
      const detail = JSON.stringify({ kind: 'files', question })
      document.dispatchEvent(new CustomEvent('kovra:to-bridge', { detail }))
    }
    document.body.addEventListener('dragover', (event) => event.preventDefault())
    window.addEventListener('drop', askForFiles)
    window.addEventListener('paste', askForFiles)
  })
})
afterAll(() => desktop?.stop())

const given = () => page.run(() => document.body.dataset.given)

test('the menu under the pointer fits what is there', async () => {
  const menuAt = async (x: number, y: number) => {
    await point(x, y)
    const shown = () => desktop.ask('menu', 'popup').catch(() => null)
    // A click may come before the window takes any.
    const clickUntilShown = async () => (await shown()) ?? void (await onDesktop('xdotool', 'click', '3'))
    await expect.poll(clickUntilShown, { interval: 500 }).toBeDefined()
    const labels = await shown()
    await onDesktop('xdotool', 'key', 'Escape')
    await expect.poll(shown).toBeNull()
    return labels
  }
  expect(await menuAt(50, 50)).toEqual(['剪切', '复制', '粘贴'])
  expect(await menuAt(10, 208)).toEqual(['复制链接'])
})

test('the page sees the keys of a menu item first, and may keep them', async () => {
  await page.run(() => {
    document.body.dataset.keeps = 'yes'
    window.addEventListener('keydown', (event) => {
      if (event.key !== '=') return
      document.body.dataset.keys = (document.body.dataset.keys ?? '') + event.key
      if (document.body.dataset.keeps) event.preventDefault()
    })
  })
  const width = await page.run(() => window.innerWidth)
  const state = () => page.run((width) => [document.body.dataset.keys, window.innerWidth < width], width)
  await onDesktop('xdotool', 'key', 'ctrl+equal')
  await expect.poll(state).toEqual(['=', false])
  await page.run(() => delete document.body.dataset.keeps)
  // Now it is the menu's turn: it zooms in.
  await onDesktop('xdotool', 'key', 'ctrl+equal')
  await expect.poll(state).toEqual(['==', true])
  await onDesktop('xdotool', 'key', 'ctrl+minus')
  await expect.poll(state).toEqual(['==', false])
})

test('a pasted picture, a pasted file and a dropped one reach the page', async () => {
  const picture = join(desktop.display.home, 'red.png')
  await onDesktop('convert', '-size', '40x30', 'xc:red', picture)
  const { length } = await readFile(picture)

  await point(50, 50)
  await onDesktop('xdotool', 'click', '1')
  await copyFrom(desktop.display, picture, { type: 'image/png' })
  await desktop.display.press('ctrl+v')
  await expect.poll(given).toMatch(/^paste image.png image\/png \d+$/)

  const list = join(desktop.display.home, 'list')
  await writeFile(list, `file://${picture}\r\n`)
  await copyFrom(desktop.display, list, { type: 'text/uri-list' })
  await desktop.display.press('ctrl+v')
  await expect.poll(given).toBe(`paste red.png image/png ${length}`)

  // As web browsers copy a picture.
  await page.run(() => {
    const picture = new Promise<Blob>((resolve) =>
      document.createElement('canvas').toBlob((blob) => resolve(blob!)),
    )
    const item = new ClipboardItem({ 'image/png': picture, 'text/uri-list': 'https://example.com/red.png' })
    const copy = () =>
      navigator.clipboard.write([item]).then(() => (document.body.dataset.given = 'only copied'))
    window.addEventListener('mousedown', copy, { once: true })
  })
  await onDesktop('xdotool', 'click', '1')
  await expect.poll(given).toBe('only copied')
  await desktop.display.press('ctrl+v')
  await expect.poll(given).toMatch(/^paste image.png image\/png \d+$/)

  const closeSource = await dragFile(desktop.display, picture, 790, 500)
  await expect.poll(given).toBe(`drop red.png image/png ${length}`)
  await closeSource()
})

test('a picture of a web page that never ends is given up', async () => {
  let isAsked = false
  let isLeft = false
  const website = createServer((_request, response) => {
    isAsked = true
    response.on('close', () => (isLeft = true)).writeHead(200, { 'content-type': 'image/jpeg' })
    const piece = Buffer.alloc(2 ** 20)
    const send = (left: number): void => {
      if (left && !isLeft) response.write(piece, () => send(left - 1))
    }
    send(200)
  })
  await new Promise<void>((resolve) => website.listen(0, '127.0.0.1', resolve))
  onTestFinished(() => void website.close().closeAllConnections())
  const { port } = website.address() as AddressInfo
  const closeSource = await dragFile(desktop.display, `http://127.0.0.1:${port}/camera.jpg`, 790, 500)
  await expect.poll(() => isAsked).toBe(true)
  await expect.poll(() => isLeft, { timeout: 20_000 }).toBe(true)
  await closeSource()
})

test('what a page offers to save goes where the user says, however long they think about it', async () => {
  const path = join(desktop.display.home, 'hello.txt')
  const { activeWindow } = desktop.display
  const main = await activeWindow()
  await page.run(() => {
    const link = document.createElement('a')
    link.href = URL.createObjectURL(new Blob(['hello']))
    link.download = 'hello.txt'
    link.click()
  })
  await expect.poll(activeWindow).not.toBe(main)
  await desktop.ask('garbage.collect', null)
  await desktop.ask('garbage.collect', null)

  // The dialog takes the key only once it has read its folder.
  await expect
    .poll(async () => {
      await desktop.display.press('Return')
      return readFile(path, 'utf8').catch(() => null)
    })
    .toBe('hello')
})
