/** Days in the client's own windows, with real keys and a real mouse, on a display of their own. */
import { readFile } from 'node:fs/promises'
import { join } from 'node:path'
import { signInDesktop, startDesktop, type TestDesktop } from '../support/desktop'
import { startDisplay } from '../support/display'
import { until } from '../support/processes'
import type { TestService } from '../support/service'
import type { Page } from '../support/webDriver'
import type { Device, Engine, UserPage } from './engine'

const WIDTH = 1400
/** High enough for a window in which nothing has to be scrolled into sight. */
const HEIGHT = 6100
const WINDOW_HEIGHT = 800

/** The names that the display server has for keys, where they are others than those of pages. */
const KEYS: Record<string, string> = {
  Control: 'ctrl',
  Alt: 'alt',
  Shift: 'shift',
  Enter: 'Return',
  PageDown: 'Next',
  PageUp: 'Prior',
  Backspace: 'BackSpace',
  ArrowUp: 'Up',
  ArrowDown: 'Down',
  ArrowLeft: 'Left',
  ArrowRight: 'Right',
}
/** How far a page goes with one notch of the wheel. */
const NOTCH_PIXELS = 60

/** An entry of the log that begins with an error. */
const UNCAUGHT = /^\S+ \[ERROR\] renderer - \w*(Error|Exception)\b/

export const startNative = (service: TestService): Promise<Engine> =>
  Promise.resolve({
    async openAs(email) {
      const display = await startDisplay({ size: `${WIDTH}x${HEIGHT}` })
      const desktop = await startDesktop({ service, display })
      const page = await signInDesktop(desktop, service, email)
      const device = new NativeDevice(desktop, new NativePage(desktop, page))
      await device.resize(WINDOW_HEIGHT)
      return device
    },
    close: () => Promise.resolve(),
  })

class NativeDevice implements Device {
  constructor(
    readonly desktop: TestDesktop,
    public page: NativePage,
  ) {}

  async changePage(): Promise<void> {}

  /** All windows write to one log. What our code did catch stands there behind a sentence of ours. */
  async errors(): Promise<string[]> {
    const log = await readFile(join(this.desktop.display.home, '.local/share/kovra/log/renderer.log'), 'utf8')
    return log.split(/^(?=\[\d{4}-)/m).filter((entry) => UNCAUGHT.test(entry))
  }

  async resize(height: number): Promise<void> {
    const { command } = this.desktop.display
    await this.desktop.window('main', ({ state }) => state.isFocused)
    const window = (await command('xdotool', 'getactivewindow')).trim()
    await command(
      'xdotool',
      'windowmove',
      window,
      '0',
      '0',
      'windowsize',
      '--sync',
      window,
      '1280',
      `${height}`,
    )
  }

  async beginAnew(): Promise<void> {
    await this.resize(HEIGHT - 50)
    await this.page.reload()
    await this.page.run(() => void (location.hash = '#/mine'))
  }

  close = () => this.desktop.stop()
}

class NativePage implements UserPage {
  /** Where the page begins on the screen. */
  private corner = { x: 0, y: 0 }

  constructor(
    private readonly desktop: TestDesktop,
    private readonly page: Page,
  ) {}

  run: UserPage['run'] = (script, ...args) => this.page.run(script, ...args)

  async press(...keys: string[]): Promise<void> {
    const names = keys.map((key) =>
      key
        .split('+')
        .map((name) => KEYS[name] ?? name)
        .join('+'),
    )
    await this.desktop.display.press(...names)
  }

  type = async (text: string) => void (await this.desktop.display.type(text))

  async point(x: number, y: number): Promise<void> {
    // The page itself tells where the pointer is: its window may have moved since.
    await until(
      'the pointer over the page',
      async () => {
        await this.page.run(rememberPointer)
        await this.mouse('mousemove', `${Math.round(this.corner.x + x)}`, `${Math.round(this.corner.y + y)}`)
        const at = await until(
          'the pointer',
          () => this.page.run(() => document.body.dataset.pointer),
          500,
          10,
        ).catch(() => null)
        if (!at) return this.mouse('mousemove_relative', '1', '1')
        const { screenX, screenY, clientX, clientY } = JSON.parse(at) as Record<string, number>
        this.corner = { x: screenX! - clientX!, y: screenY! - clientY! }
        return Math.abs(clientX! - x) < 2 && Math.abs(clientY! - y) < 2
      },
      5000,
      0,
    )
  }

  pressMouse = () => this.mouse('mousedown', '1')
  releaseMouse = () => this.mouse('mouseup', '1')

  async click(x: number, y: number): Promise<void> {
    await this.point(x, y)
    await this.mouse('click', '1')
  }

  async turnWheel(pixels: number): Promise<void> {
    const notches = Math.ceil(Math.abs(pixels) / NOTCH_PIXELS)
    await this.mouse('click', '--repeat', `${notches}`, '--delay', '20', pixels > 0 ? '5' : '4')
  }

  async reload(): Promise<void> {
    await this.page.run(() => void Object.assign(window, { isOld: true }))
    await this.press('Control+r')
    await until('the new page', () => this.page.run(() => !('isOld' in window)).catch(() => false))
  }

  private async mouse(...command: string[]): Promise<void> {
    await this.desktop.display.command('xdotool', ...command)
  }
}

/** Runs in the page. */
function rememberPointer(): void {
  delete document.body.dataset.pointer
  window.onmousemove = ({ screenX, screenY, clientX, clientY }) =>
    (document.body.dataset.pointer = JSON.stringify({ screenX, screenY, clientX, clientY }))
}
