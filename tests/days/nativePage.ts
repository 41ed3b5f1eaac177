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
const POINTER_MS = 1000

/** In the page and on the screen. */
type Pointer = [pageX: number, pageY: number, screenX: number, screenY: number]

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
    let former = await this.run(readPointer)
    await until(
      'the pointer over the page',
      async () => {
        await this.movePointer(x, y)
        const isThere = ([pageX, pageY]: Pointer) => Math.abs(pageX - x) < 2 && Math.abs(pageY - y) < 2
        const hear = async () => {
          const pointer = await this.run(readPointer)
          return pointer && (isThere(pointer) || `${pointer}` !== `${former}`) ? pointer : null
        }
        const pointer = await until('a move', hear, POINTER_MS, 10).catch(() => null)
        // The window is elsewhere. From its middle, the page tells where.
        if (!pointer) return this.moveToMiddle()
        former = pointer
        this.corner = { x: pointer[2] - pointer[0], y: pointer[3] - pointer[1] }
        return isThere(pointer)
      },
      30 * POINTER_MS,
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
    // From a small window the key reaches the main one.
    if (await this.run(() => location.hash.startsWith('#/mine'))) await this.press('Control+r')
    else await this.run(() => setTimeout(() => location.reload()))
    await until('the new page', () => this.run(() => !('isOld' in window)).catch(() => false))
  }

  private async moveToMiddle(): Promise<void> {
    await this.useMouse('mousemove', '--window', await this.display.activeWindow(), '--polar', '0', '0')
  }

  private async useMouse(...command: string[]): Promise<void> {
    await this.display.command('xdotool', ...command)
  }
}

// These run in the page.

/** Where the pointer was last heard of. */
function readPointer(): Pointer | null {
  const { dataset } = document.body
  window.onmousemove ??= ({ clientX, clientY, screenX, screenY }) =>
    (dataset.pointer = JSON.stringify([clientX, clientY, screenX, screenY]))
  return JSON.parse(dataset.pointer ?? 'null') as Pointer | null
}
