import type { DesktopWindow } from '../desktop'
import { Listeners } from '../listeners'
import type { DesktopMac, PressedKey } from '../mac'

export interface MemoryMac extends DesktopMac {
  readonly lookedUpIn: DesktopWindow[]
  /** Answers whether the page gets the key. */
  press(key: PressedKey): boolean
  /** The user hides the application by its menu, or comes back to it. */
  setHidden(isHidden: boolean): void
}

export function openMemoryMac(
  windows: () => readonly DesktopWindow[],
  widgets: DesktopMac['widgets'],
): MemoryMac {
  const listeners = new Listeners<{ active: boolean }>()
  const keyListeners = new Set<(key: PressedKey) => boolean>()
  let isHidden = false
  const mac: MemoryMac = {
    windows,
    widgets,
    lookedUpIn: [],
    get isHidden() {
      return isHidden
    },
    hideApplication: () => mac.setHidden(true),
    onActiveChange: (listener) => listeners.on('active', listener),
    onKeyDown(listener) {
      keyListeners.add(listener)
      return () => keyListeners.delete(listener)
    },
    lookUpSelection: (window) => void mac.lookedUpIn.push(window),
    runAppleScript: async () => '{}',
    press: (key) => ![...keyListeners].some((listener) => listener(key)),
    setHidden(isOn) {
      isHidden = isOn
      listeners.tell('active', !isOn)
    },
  }
  return mac
}
