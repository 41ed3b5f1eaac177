/** Keys that work while another program has the focus. */
import type Gdk from 'gi://Gdk?version=3.0'
import GLib from 'gi://GLib'
import Keybinder from 'gi://Keybinder?version=3.0'
import type { Handlers } from '../link'
import type { ShellMessages } from '../protocol'
import type { Host } from './host'
import { KeyTable } from './keyTable'
import { PortalShortcuts } from './portalShortcuts'

export class Shortcuts {
  /**
   * In our own windows each key works, whatever becomes of it elsewhere. Where the desktop hears it for us, no window
   * gets it.
   */
  private readonly inWindows = new KeyTable<string>()
  readonly handlers: ShortcutHandlers

  /** What a shortcut does may depend on which window has the focus: `before` tells the host how they stand. */
  constructor(
    private readonly host: Host,
    private readonly before: () => void,
  ) {
    const run = (accelerator: string) => this.run(accelerator)
    // X11 windows have a place on Wayland too, but keys could be caught only while one of them has the focus.
    const desktop = GLib.getenv('WAYLAND_DISPLAY') ? portalHandlers(run) : x11Handlers(run)
    this.handlers = {
      'shortcut.register': (shortcut) => {
        this.inWindows.set(shortcut.accelerator, shortcut.accelerator)
        return desktop['shortcut.register'](shortcut)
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
    if (accelerator) this.run(accelerator)
    return accelerator !== undefined
  }

  private run(accelerator: string): void {
    this.before()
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
  const registered = new Set<string>()
  return {
    'shortcut.register': ({ accelerator }) => {
      // Bound twice, the keys would act twice.
      if (registered.has(accelerator)) return 'registered'
      if (!Keybinder.bind(accelerator, () => run(accelerator))) return 'taken'
      registered.add(accelerator)
      return 'registered'
    },
    'shortcut.unregister': (accelerator) => {
      if (registered.delete(accelerator)) Keybinder.unbind(accelerator)
    },
  }
}
