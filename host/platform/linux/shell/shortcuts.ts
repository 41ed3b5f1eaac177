/** Keys that work while another program has the focus. */
import Keybinder from 'gi://Keybinder?version=3.0'
import type { Handlers } from '../link'
import type { ShellMessages } from '../protocol'
import type { Host } from './host'

/** What a shortcut does may depend on which window has the focus: `before` tells the host how they stand. */
export function shortcutHandlers(host: Host, before: () => void) {
  Keybinder.init()
  // Otherwise it waits for the letter "O" without Shift, and keys with Shift are never heard.
  Keybinder.set_use_cooked_accelerators(false)
  const registered = new Set<string>()
  return {
    'shortcut.register': (accelerator) => {
      // Bound twice, the keys would act twice.
      if (registered.has(accelerator)) return true
      const isFree = Keybinder.bind(accelerator, () => {
        before()
        host.tell('shortcut', accelerator)
      })
      if (isFree) registered.add(accelerator)
      return isFree
    },
    'shortcut.unregister': (accelerator) => {
      if (registered.delete(accelerator)) Keybinder.unbind(accelerator)
    },
  } satisfies Partial<Handlers<ShellMessages>>
}
