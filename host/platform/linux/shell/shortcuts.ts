/** Keys that work while another program has the focus. */
import Gdk from 'gi://Gdk?version=3.0'
import GLib from 'gi://GLib'
import Keybinder from 'gi://Keybinder?version=3.0'
import type { Handlers } from '../link'
import type { ShellMessages } from '../protocol'
import type { Host } from './host'
import { KeyTable } from './keyTable'
import { inFirstLayout } from './layouts'
import { PortalShortcuts } from './portalShortcuts'

/** A key that is held acts again after this time at the latest, and from then on at least so often. */
const LONGEST_DELAY_MS = 1000
const LONGEST_REPEAT_MS = 100

export class Shortcuts {
  /**
   * In our own windows each key works, whatever becomes of it elsewhere. Where the desktop hears it for us, no window
   * gets it.
   */
  private readonly inWindows = new KeyTable<string>()
  readonly handlers: ShortcutHandlers
  private last = { accelerator: '', at: 0 }
  private waiting: ReturnType<typeof setTimeout> | null = null

  /** What a shortcut does may depend on which window has the focus: `before` tells the host how they stand. */
  constructor(
    private readonly host: Host,
    private readonly before: () => Promise<void>,
  ) {
    const run = (accelerator: string) => this.press(accelerator)
    // X11 windows have a place on Wayland too, but keys could be caught only while one of them has the focus.
    const desktop = GLib.getenv('WAYLAND_DISPLAY') ? portalHandlers(run) : x11Handlers(run)
    this.handlers = {
      'shortcut.register': (shortcut) => {
        this.inWindows.set(shortcut.accelerator, shortcut.accelerator)
        return shortcut.isForAllPrograms ? desktop['shortcut.register'](shortcut) : 'registered'
      },
      'shortcut.unregister': (accelerator) => {
        this.inWindows.delete(accelerator)
        void desktop['shortcut.unregister'](accelerator)
      },
    }
  }

  /** Answers whether the key is one of ours. */
  pressInWindow(event: Gdk.Event): boolean {
    const accelerator = this.inWindows.find(event)
    if (accelerator) this.press(accelerator)
    return accelerator !== undefined
  }

  /**
   * A key that is held comes again and again, and nobody tells when it is let go. So a press soon after another one
   * counts once it is clear that no further one follows.
   */
  private press(accelerator: string): void {
    const now = Date.now()
    const sinceLast = accelerator === this.last.accelerator ? now - this.last.at : Infinity
    this.last = { accelerator, at: now }
    if (this.waiting) clearTimeout(this.waiting)
    if (sinceLast > LONGEST_DELAY_MS) void this.run(accelerator)
    else if (sinceLast > LONGEST_REPEAT_MS)
      this.waiting = setTimeout(() => void this.run(accelerator), LONGEST_REPEAT_MS)
  }

  private async run(accelerator: string): Promise<void> {
    await this.before()
    this.host.tell('shortcut', accelerator)
  }
}

type ShortcutHandlers = Pick<Handlers<ShellMessages>, 'shortcut.register' | 'shortcut.unregister'>
type Run = (accelerator: string) => void

function portalHandlers(run: Run): ShortcutHandlers {
  const portal = new PortalShortcuts(run)
  return {
    'shortcut.register': ({ accelerator, description }) => portal.register(accelerator, description),
    'shortcut.unregister': (accelerator) => portal.unregister(accelerator),
  }
}

function x11Handlers(run: Run): ShortcutHandlers {
  Keybinder.init()
  // Otherwise it waits for the letter "O" without Shift, and keys with Shift are never heard.
  Keybinder.set_use_cooked_accelerators(false)
  /** What Keybinder calls each of the keys. */
  const names = new Map<string, string>()
  const bind = (accelerator: string): boolean => {
    const name = inFirstLayout(accelerator)
    names.set(accelerator, name)
    return Keybinder.bind(name, () => run(accelerator))
  }
  // The user has chosen other layouts, or another order.
  Gdk.Keymap.get_for_display(Gdk.Display.get_default()!).connect('keys-changed', () => {
    const before = [...names]
    for (const [, name] of before) Keybinder.unbind(name)
    for (const [accelerator] of before) bind(accelerator)
  })
  return {
    'shortcut.register': ({ accelerator }) => {
      // Bound twice, the keys would act twice.
      if (names.has(accelerator) || bind(accelerator)) return 'registered'
      names.delete(accelerator)
      return 'taken'
    },
    'shortcut.unregister': (accelerator) => {
      const name = names.get(accelerator)
      if (name !== undefined && names.delete(accelerator)) Keybinder.unbind(name)
    },
  }
}
