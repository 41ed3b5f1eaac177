import { readFile, rm } from 'node:fs/promises'
import type { MenuItem, WindowOptions, WindowState } from '../desktop'
import { WindowModel } from '../window'
import { stateAfter, type WindowChange } from '../windowChange'
import type { MenuBook } from './menuBook'
import type { ShellChange, WindowHappening } from './protocol'
import type { Shell } from './shellProcess'

export class LinuxWindow extends WindowModel {
  /** Counts the changes sent, so that a state that reflects only older ones can be told. */
  private order = 0

  constructor(
    id: number,
    options: WindowOptions,
    private readonly shell: Shell,
    private readonly menus: MenuBook,
  ) {
    super(id, options)
    shell.tell('window.create', {
      id,
      role: options.role,
      title: options.title,
      bounds: options.bounds,
      minimumSize: options.minimumSize,
      maximumHeight: options.maximumHeight,
      background: options.background,
      hasFrame: options.hasFrame ?? true,
      hasMenu: options.hasMenu ?? false,
      isResizable: options.isResizable ?? true,
      isTransparent: options.isTransparent ?? false,
      isOnTop: options.isOnTop ?? false,
      skipsTaskbar: options.skipsTaskbar ?? false,
      worksWhileHidden: options.worksWhileHidden ?? false,
      sharesProcessWith: options.sharesProcessWith?.id ?? null,
    })
  }

  send = (channel: string, message: unknown) =>
    this.shell.tell('page.send', { id: this.id, channel, message })

  readText = (selector: string) => this.shell.ask('window.read-text', { id: this.id, selector })

  async readPicture(): Promise<Uint8Array> {
    const file = await this.shell.ask('window.take-picture', this.id)
    return readFile(file).finally(() => rm(file, { force: true }))
  }

  setContentProtection = () => false

  popUpMenu(items: readonly MenuItem[], at?: { x: number; y: number }): void {
    this.tellShell({ kind: 'menu', entries: this.menus.write('context', items), at: at ?? null })
  }

  /** What the desktop program reports of the window. */
  takeReport(order: number, state: WindowState): void {
    const { isVisible, isOnTop, bounds } = this.state
    this.takeState(order < this.order ? { ...state, isVisible, isOnTop, bounds } : state)
  }

  takeHappening(happening: WindowHappening): void {
    if (happening.name === 'closed') this.markClosed()
    else this.tell(happening.name, 'event' in happening ? (happening.event as never) : (undefined as never))
  }

  /** A message as the page's bridge wrote it. */
  takeMessage(text: string): Promise<unknown> {
    const { channel, payload, isRequest } = JSON.parse(text) as {
      channel: string
      payload: unknown
      isRequest?: boolean
    }
    if (!isRequest) {
      this.admit({ channel, payload })
      return Promise.resolve(null)
    }
    return new Promise((answer, reject) =>
      this.admit({ channel, payload, answer, fail: (message) => reject(new Error(message)) }),
    )
  }

  protected carryOut(change: WindowChange): void {
    this.tellShell(change)
    // The window manager has a say in everything else: that shows in the next report.
    const { isVisible, isOnTop, bounds } = stateAfter(this.state, change)
    this.takeState({ ...this.state, isVisible, isOnTop, bounds })
  }

  private tellShell(change: ShellChange): void {
    this.shell.tell('window.change', { id: this.id, order: ++this.order, change })
  }
}
