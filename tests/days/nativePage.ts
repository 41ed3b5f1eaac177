import type { TestDisplay } from '../support/display'
import { until } from '../support/processes'
import type { Page } from '../support/webDriver'
import type { UserPage } from './engine'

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
export const nameOfKey = (key: string): string =>
  key
    .split('+')
    .map((name) => KEYS[name] ?? name)
    .join('+')

/** How far a page goes with one notch of the wheel. */
const NOTCH_PIXELS = 60
const POINTER_MS = 500

/** A page of the client, with the keys and the pointer of its display. */
export class NativePage implements UserPage {
  /** Where the page begins on the screen. */
  private corner = { x: 0, y: 0 }

  constructor(
    private readonly display: TestDisplay,
    readonly page: Page,
    /** Hears of each key: it may have closed the window. */
    private readonly afterKeys: () => Promise<void> = () => Promise.resolve(),
  ) {}

  run: UserPage['run'] = (script, ...args) => this.page.run(script, ...args)

  async press(...keys: string[]): Promise<void> {
    await this.display.press(...keys.map(nameOfKey))
    await this.afterKeys()
  }

  type = async (text: string) => void (await this.display.type(text))

  /** The page itself tells where the pointer is: its window may have moved since. */
  async point(x: number, y: number): Promise<void> {
    await until(
      'the pointer over the page',
      async () => {
        await this.run(forgetPointer)
        await this.movePointer(x, y)
        const pointer = await until('a move', () => this.run(readPointer), POINTER_MS, 10).catch(() => null)
        // It was there already, and does not move.
        if (!pointer) return void (await this.movePointer(x + 1, y + 1))
        const [pageX, pageY, screenX, screenY] = pointer
        this.corner = { x: screenX - pageX, y: screenY - pageY }
        return Math.abs(pageX - x) < 2 && Math.abs(pageY - y) < 2
      },
      10 * POINTER_MS,
    )
  }

  movePointer = (x: number, y: number) =>
    this.useMouse('mousemove', `${Math.round(this.corner.x + x)}`, `${Math.round(this.corner.y + y)}`)
  pressMouse = () => this.useMouse('mousedown', '1')
  releaseMouse = () => this.useMouse('mouseup', '1')

  async click(x: number, y: number): Promise<void> {
    await this.point(x, y)
    await this.useMouse('click', '1')
  }

  async turnWheel(pixels: number): Promise<void> {
    const notches = Math.ceil(Math.abs(pixels) / NOTCH_PIXELS)
    await this.useMouse('click', '--repeat', `${notches}`, '--delay', '20', pixels > 0 ? '5' : '4')
  }

  async reload(): Promise<void> {
    await this.run(() => void Object.assign(window, { isOld: true }))
    await this.press('Control+r')
    await until('the new page', () => this.run(() => !('isOld' in window)).catch(() => false))
  }

  private async useMouse(...command: string[]): Promise<void> {
    await this.display.command('xdotool', ...command)
  }
}

// These run in the page.

function forgetPointer(): void {
  delete document.body.dataset.pointer
  window.onmousemove = ({ clientX, clientY, screenX, screenY }) =>
    (document.body.dataset.pointer = JSON.stringify([clientX, clientY, screenX, screenY]))
}

const readPointer = () =>
  JSON.parse(document.body.dataset.pointer ?? 'null') as [number, number, number, number] | null
