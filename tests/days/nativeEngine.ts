/** Days in the client's own windows, with real keys and a real mouse, on a display of their own. */
import { readFile } from 'node:fs/promises'
import { join } from 'node:path'
import { signInDesktop, startDesktop, type TestDesktop } from '../support/desktop'
import { startDisplay } from '../support/display'
import { run, until } from '../support/processes'
import type { TestService } from '../support/service'
import type { Page } from '../support/webDriver'
import type { Desktop, Device, Engine } from './engine'
import { nameOfKey, NativePage } from './nativePage'

/** Wide enough for the main window and what lies beside it; high enough for one in which nothing has to be scrolled. */
const DISPLAY = { width: 1700, height: 6100 }
const WINDOW = { width: 1280, height: 800 }
/** With the title bar, the highest one that fits. */
const HIGHEST = 6050

/**
 * An entry of the log that begins with an error. What our code did catch stands there behind a sentence. A page that is
 * just left for another one complains about the styles and scripts that it was loading.
 */
const UNCAUGHT =
  /^\S+ \[ERROR\] renderer - \w*(Error|Exception)\b(?!: (Unable to preload CSS|Importing a module script failed))/

const PINNED = /pin_window\/(?!__warm__)/
const SAVE = 0

export const startNative = (service: TestService): Promise<Engine> =>
  Promise.resolve({
    async openAs(email, keyboard) {
      const display = await startDisplay({ size: `${DISPLAY.width}x${DISPLAY.height}` })
      await display.chooseKeyboard(keyboard)
      const desktop = await startDesktop({ service, display })
      try {
        const device = new NativeDevice(desktop, await signInDesktop(desktop, service, email))
        await device.resize(WINDOW.width, WINDOW.height)
        // Else it stays open with its memo.
        await device.page.page.tellHost('setNewNoteCloseAfterPublish', true)
        return device
      } catch (error) {
        await desktop.stop()
        throw error
      }
    },
    close: () => Promise.resolve(),
  })

class NativeDevice implements Device, Desktop {
  readonly desktop = this
  page: NativePage
  private main: NativePage

  constructor(
    private readonly client: TestDesktop,
    main: Page,
  ) {
    this.page = this.main = new NativePage(client.display, main)
  }

  /** Of the window in which the user is. */
  private get role() {
    return this.page === this.main ? 'main' : 'pinned-memo'
  }

  /** The other page is that of a memo in a window of its own. */
  async changePage(wanted?: string): Promise<void> {
    if (this.page !== this.main) return this.closePinned()
    const slug = await this.main.run(findLiveMemo, wanted ?? null)
    if (!slug) return
    await this.main.page.tellHost('pin-memo-to-desk', { slug })
    await this.client.window('pinned-memo', ({ state }) => state.isVisible && state.isFocused)
    const pinned = await this.client.page(PINNED)
    // Its keys may close it.
    const comeBack = async () => void ((await this.isPinned()) || (this.page = this.main))
    this.page = new NativePage(this.client.display, pinned, comeBack)
  }

  async errors(): Promise<string[]> {
    const log = await readFile(join(this.client.display.home, '.local/share/kovra/log/renderer.log'), 'utf8')
    return log.split(/^(?=\[\d{4}-)/m).filter((entry) => UNCAUGHT.test(entry))
  }

  async comeHome(): Promise<void> {
    if (this.page !== this.main) await this.closePinned()
  }

  async beginAnew(): Promise<void> {
    await this.comeHome()
    await this.resize(WINDOW.width, HIGHEST)
    await this.main.run(() => void (location.hash = '#/mine'))
    await this.main.reload()
  }

  close = () => this.client.stop()

  async resize(width: number, height: number): Promise<void> {
    const { activeWindow, command } = this.client.display
    await this.client.window(this.role, ({ state }) => state.isFocused)
    const window = await activeWindow()
    const size = [`${width}`, `${height}`]
    await command('xdotool', 'windowmove', window, '0', '0', 'windowsize', '--sync', window, ...size)
  }

  private async isPinned(): Promise<boolean> {
    const windows = await this.client.ask('windows', null)
    return windows.some(({ role, state }) => role === 'pinned-memo' && state.isVisible)
  }

  async moveWindow(): Promise<void> {
    const { command } = this.client.display
    const { bounds } = (await this.client.window(this.role)).state
    const place = (start: number, length: number, way: number) => `${Math.round(start + length / 3 + way)}`
    const at = (way: number) => [
      'mousemove',
      place(bounds.x, bounds.width, way),
      place(bounds.y, bounds.height, way),
      'sleep',
      '0.05',
    ]
    const back = bounds.x > 100 ? -1 : 1
    await command('xdotool', ...at(0), 'keydown', 'alt', 'mousedown', '1')
    await command(
      'xdotool',
      ...[20, 60, 120].flatMap((way) => at(back * way)),
      'mouseup',
      '1',
      'keyup',
      'alt',
    )
  }

  async pressWithAlt(key: string): Promise<void> {
    const name = nameOfKey(key)
    await this.client.display.command(
      'xdotool',
      'keydown',
      'alt',
      'keydown',
      name,
      'keyup',
      'alt',
      'keyup',
      name,
    )
  }

  async writeQuickNote(text: string): Promise<void> {
    const { display, window } = this.client
    const former = await display.activeWindow()
    const other = run('xev', ['-event', 'button'], { env: display.environment })
    await until('another program', async () => (await display.activeWindow()) !== former)
    await display.press('ctrl+shift+n')
    await window('quick-note', ({ state }) => state.isVisible && state.isFocused)
    await display.type(text)
    await display.press('ctrl+Return')
    await window('quick-note', ({ state }) => !state.isVisible)
    await other.stop()
    await display.command('xdotool', 'windowactivate', '--sync', former)
  }

  async crash(): Promise<void> {
    const { id } = await this.client.window('main')
    await this.client.ask('page.crash', { window: id })
    // The driver sees no page any more once one has died.
    await this.client.restart()
    this.page = this.main = new NativePage(this.client.display, await this.client.page())
    await this.resize(WINDOW.width, WINDOW.height)
  }

  /** With what was written there. */
  private async closePinned(): Promise<void> {
    const { ask, display } = this.client
    await display.press('ctrl+w')
    await until('the end of a pinned memo', async () => {
      if ((await ask('messages', null)).length) await ask('message.answer', SAVE)
      return !(await this.isPinned())
    })
    this.page = this.main
    await this.client.window('main', ({ state }) => state.isFocused)
  }
}

/**
 * Runs in the page: the wanted memo, or the first that the page shows, if it can be pinned. One that is deleted can't, and
 * may still have a card, in the recycle bin or while somebody writes in it.
 */
const findLiveMemo = (wanted: string | null) =>
  new Promise<string | undefined>((resolve, reject) => {
    const opening = indexedDB.open('kovra')
    opening.onerror = reject
    opening.onsuccess = () => {
      const reading = opening.result.transaction('memos').objectStore('memos').getAll()
      reading.onerror = reject
      reading.onsuccess = () => {
        opening.result.close()
        const live = reading.result.flatMap(({ slug, deleted_at_long }) => (deleted_at_long ? [] : slug))
        const shown = [...document.querySelectorAll<HTMLElement>('.memo-card')].map(
          ({ dataset }) => dataset.slug,
        )
        resolve((wanted ? [wanted] : shown).find((slug) => live.includes(slug)))
      }
    }
  })
