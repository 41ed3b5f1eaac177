/** Keys that work while another program has the focus. */
import GLib from 'gi://GLib'
import Keybinder from 'gi://Keybinder?version=3.0'
import type { Handlers } from '../link'
import type { ShellMessages } from '../protocol'
import type { Host } from './host'
import { PortalShortcuts } from './portalShortcuts'

/** What a shortcut does may depend on which window has the focus: `before` tells the host how they stand. */
export function shortcutHandlers(host: Host, before: () => void) {
  const run = (accelerator: string) => {
    before()
    host.tell('shortcut', accelerator)
  }
  // X11 windows have a place on Wayland too, but keys could be caught only while one of them has the focus.
  return GLib.getenv('WAYLAND_DISPLAY') ? portalHandlers(run) : x11Handlers(run)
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
