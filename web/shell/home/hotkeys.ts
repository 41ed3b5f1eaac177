import { keyCodeToName, normalizeHotkey, type HotkeyAction } from '@common/hotkeys'
import { useRootStore } from '@web/store'
import { features } from '../features'

type Handlers = Partial<Record<HotkeyAction, () => void>>

function pressedKeys(event: KeyboardEvent): string {
  const held = { Meta: event.metaKey, Ctrl: event.ctrlKey, Shift: event.shiftKey, Alt: event.altKey }
  const modifiers = Object.entries(held).flatMap(([name, isHeld]) => (isHeld ? [name] : []))
  return normalizeHotkey([...modifiers, keyCodeToName(event.keyCode) ?? ''].join('+'))
}

/**
 * Runs what features do for the user's hotkeys, wherever the focus is. Behind the lock screen nothing happens.
 * Answers a function that ends it.
 */
export function listenToHotkeys(): () => void {
  const handlers: Handlers = Object.assign({}, ...features.map((feature) => feature.hotkeys))
  const root = useRootStore()
  const onKeydown = (event: KeyboardEvent) => {
    if (root.lock) return
    const pressed = pressedKeys(event)
    for (const { action, key } of root.hotkeys) {
      const run = handlers[action]
      // The editors' own keys are lists, and theirs alone.
      if (!run || typeof key !== 'string' || !key || normalizeHotkey(key) !== pressed) continue
      event.preventDefault()
      event.stopPropagation()
      run()
    }
  }
  window.addEventListener('keydown', onKeydown)
  return () => window.removeEventListener('keydown', onKeydown)
}
