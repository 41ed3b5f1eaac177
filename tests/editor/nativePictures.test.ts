/** Pictures that are pasted and dropped into the real client: with the service, and while it is gone. */
import { mkdtemp, readFile, rm, writeFile } from 'node:fs/promises'
import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterAll, beforeAll, expect, onTestFinished, test } from 'vitest'
import { copyFrom } from '../support/clipboard'
import { countDraftFiles } from '../support/drafts'
import { dragFile } from '../support/dragFile'
import { signInDesktop, startDesktop, type TestDesktop } from '../support/desktop'
import { mouseOver } from '../support/pointer'
import { until } from '../support/processes'
import { startTestService, type TestService } from '../support/service'

const ANA = 'ana@example.org'

let folder: string
let service: TestService
let desktop: TestDesktop
let isServed = true

const onDesktop = (program: string, ...args: string[]) => desktop.display.command(program, ...args)

async function makePicture(colour: string): Promise<string> {
  const path = join(desktop.display.home, `${colour}.png`)
  await onDesktop('convert', '-size', '40x30', `xc:${colour}`, path)
  return path
}

const tiles = async () =>
  (await desktop.page()).run(() => document.querySelectorAll('.editor-image-sort-item').length)

async function paste(type: string, file: string) {
  await copyFrom(desktop.display, file, { type })
  await desktop.display.press('ctrl+v')
}

/** Pictures on the first card that really show something. */
const shownPictures = async () =>
  (await desktop.page()).run(
    () =>
      [...document.querySelectorAll<HTMLImageElement>('article:first-of-type img')].filter(
        ({ naturalWidth }) => naturalWidth === 40,
      ).length,
  )

async function focusEditor() {
  const page = await desktop.page()
  await expect.poll(() => page.run(() => !!document.querySelector('.editor-text'))).toBe(true)
  await page.run(() => document.querySelector<HTMLElement>('.editor-text')!.focus())
}

beforeAll(async () => {
  folder = await mkdtemp(join(tmpdir(), 'kovra-service-'))
  service = await startTestService({ folder })
  await service.addAccount({ email: ANA, name: 'Ana' })
  desktop = await startDesktop({ service })
  await signInDesktop(desktop, service, ANA)
  await desktop.window('main', ({ state }) => state.isFocused)
})
afterAll(async () => {
  await desktop?.stop()
  if (isServed) await service?.close()
  await rm(folder, { recursive: true, force: true })
})

test('pictures are pasted and dropped, and outlast the loss of the service and of the client', async () => {
  const page = await desktop.page()
  await focusEditor()
  await paste('image/png', await makePicture('red'))
  await expect.poll(tiles).toBe(1)

  const { address } = service
  await service.close()
  isServed = false
  const line = await page.run(() => {
    const { left, top } = document.querySelector('.editor p')!.getBoundingClientRect()
    return { x: left + 60, y: top + 10 }
  })
  const { x, y } = (await mouseOver(desktop)).onScreen(line)
  const green = await readFile(await makePicture('green'))
  const website = createServer((_request, response) =>
    response.writeHead(200, { 'content-type': 'image/png' }).end(green),
  )
  await new Promise<void>((resolve) => website.listen(0, '127.0.0.1', resolve))
  onTestFinished(() => void website.close())
  const picture = `http://127.0.0.1:${(website.address() as AddressInfo).port}/green.png`
  const closeSource = await dragFile(desktop.display, picture, x, y, 40)
  await expect.poll(tiles).toBe(2)
  const dropLine = () => page.run(() => document.querySelectorAll('.editor-drop-cursor').length)
  await expect.poll(dropLine, { timeout: 2000 }).toBe(0)
  expect(await closeSource()).toBe(false)

  const list = join(desktop.display.home, 'list')
  await writeFile(list, `file://${await makePicture('blue')}\r\n`)
  await focusEditor()
  await paste('text/uri-list', list)
  await expect.poll(tiles).toBe(3)

  // What is not sent yet outlasts the client as well.
  await focusEditor()
  await desktop.display.type('three ')
  await expect.poll(() => page.run(() => JSON.stringify(localStorage))).toContain('three ')
  await expect.poll(async () => (await desktop.page()).run(countDraftFiles)).toBe(3)
  await desktop.restart()
  await desktop.window('main', ({ state }) => state.isFocused)
  await expect.poll(tiles, { timeout: 20_000 }).toBe(3)

  // Who puts the pictures into another order goes on writing.
  await focusEditor()
  const client = await desktop.page()
  const tileFacts = () =>
    client.run(() =>
      [...document.querySelectorAll('.editor-image-sort-item')].map((tile) => {
        const { left, top } = tile.getBoundingClientRect()
        return { name: tile.getAttribute('aria-label'), x: left + 20, y: top + 40 }
      }),
    )
  const order = (facts: { name: string | null }[]) => facts.map(({ name }) => name).join()
  const before = await tileFacts()
  const mouse = await mouseOver(desktop)
  await until('another order', async () => {
    await mouse.drag(before[2]!, before[0]!)
    return order(await tileFacts()) !== order(before)
  })
  await desktop.display.type('colours')
  await desktop.display.press('ctrl+Return')
  await expect.poll(shownPictures).toBe(3)

  // A draft reaches the disk later than a memo: what was sent must not come back.
  await desktop.client.stop('SIGKILL')
  await desktop.restart()
  await expect.poll(shownPictures, { timeout: 20_000 }).toBe(3)
  await expect.poll(async () => (await (await desktop.page()).text('.editor-text'))?.trim()).toBe('')
  expect(await tiles()).toBe(0)

  isServed = true
  service = await startTestService({ folder, port: Number(new URL(address).port) })
  // The client looks for a service that is gone every 30 seconds.
  await expect
    .poll(async () => (await service.memos(ANA)).map(({ content, files }) => [content, files?.length]), {
      timeout: 45_000,
    })
    .toEqual([['<p>three colours</p>', 3]])
}, 180_000)
