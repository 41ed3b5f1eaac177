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
  /** Where the desktop lets no program listen, the keys work in our own windows. */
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
      'shortcut.register': async (shortcut) => {
        const outcome = await desktop['shortcut.register'](shortcut)
        if (outcome === 'unheard') this.inWindows.set(shortcut.accelerator, shortcut.accelerator)
        return outcome
      },
      'shortcut.unregister': (accelerator) => {
        this.inWindows.delete(accelerator)
        void desktop['shortcut.unregister'](accelerator)
      },
    }
  }

  pressInWindow(event: Gdk.Event): void {
    const accelerator = this.inWindows.find(event)
    if (accelerator) this.run(accelerator)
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
