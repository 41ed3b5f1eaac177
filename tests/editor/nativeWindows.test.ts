/** One memo in two windows of the client: what is put into it in one is saved in the other. */
import { join } from 'node:path'
import { expect, test } from 'vitest'
import { copyFrom } from '../support/clipboard'
import { choose, openClientAs, serviceWith } from '../support/nativeJourney'
import { until } from '../support/processes'
import type { Page } from '../support/webDriver'

const ANA = 'ana@example.org'

const isWriting = (page: Page) => page.run(() => !!document.activeElement?.matches('.memo-card .editor-text'))
const tiles = (page: Page) => page.run(() => document.querySelectorAll('.editor-image-sort-item img').length)
const textOf = (page: Page) => page.text('.memo-card .memo-text')

async function beginEdit(page: Page) {
  await until('the card', () =>
    page.run(() => {
      document.querySelector<HTMLElement>('.memo-more')?.click()
      return !!document.querySelector('.memo-more')
    }),
  )
  await choose(page, '编辑')
}

test('a picture that waits in the main window is saved with its memo in the window of that memo', async () => {
  const service = await serviceWith({ email: ANA, name: 'Ana' })
  await service.addMemos(ANA, [{ content: '<p>tea</p>' }])
  const { desktop, page: main } = await openClientAs(service, ANA)
  const { display } = desktop
  await expect.poll(() => textOf(main)).toContain('tea')
  const mainWindow = await display.activeWindow()
  await main.tellHost('pin-memo-to-desk', { slug: (await service.memos(ANA))[0]!.slug })
  await desktop.window('pinned-memo', ({ state }) => state.isFocused)
  const pinned = await desktop.page(/pin_window\/(?!__warm__)/)
  const pinnedWindow = await display.activeWindow()
  await beginEdit(pinned)
  await until('the editor', () => isWriting(pinned))
  await display.press('ctrl+End')
  await display.type(' and cake')

  await display.command('xdotool', 'windowactivate', '--sync', mainWindow)
  await beginEdit(main)
  await until('the editor', () => isWriting(main))
  const picture = join(display.home, 'cake.png')
  await display.command('convert', '-size', '40x30', 'xc:red', picture)
  await copyFrom(display, picture, { type: 'image/png' })
  await display.press('ctrl+v')
  await expect.poll(() => tiles(main)).toBe(1)

  await expect.poll(() => tiles(pinned)).toBe(1)
  await display.command('xdotool', 'windowactivate', '--sync', pinnedWindow)
  await display.press('ctrl+Return')
  const stored = async () => (await service.memos(ANA)).map(({ content, files }) => [content, files.length])
  await expect.poll(stored).toEqual([['<p>tea and cake</p>', 1]])

  // The main window goes on from there.
  await display.command('xdotool', 'windowactivate', '--sync', mainWindow)
  await display.press('ctrl+End')
  await display.type(' at five')
  await display.press('ctrl+Return')
  await expect.poll(stored).toEqual([['<p>tea and cake at five</p>', 1]])
}, 120_000)
