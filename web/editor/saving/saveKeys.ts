/** The keys that save a memo or begin a line: always Enter, with or without a modifier. */
import { displayHotkey, type HotkeyBinding } from '@common/hotkeys'
import { eventTracker } from '@web/services'

export function keysIn(hotkeys: readonly HotkeyBinding[], wanted: 'save' | 'newBlank'): readonly string[] {
  const key = hotkeys.find(({ action }) => action === wanted)?.key ?? []
  return typeof key === 'string' ? [key] : key
}

/** The name under which a press of Enter stands among the hotkeys. */
export function enterKeyName({ shiftKey, metaKey, ctrlKey }: KeyboardEvent): string {
  const modifier = (shiftKey && 'Shift+') || (metaKey && 'Meta+') || (ctrlKey && 'Ctrl+') || ''
  return `${modifier}Enter`
}

/** "⌘ + Enter / ⇧ + Enter" */
export const saveKeysText = (keys: readonly string[], isMac: boolean): string =>
  keys.map((key) => displayHotkey(key, isMac).replaceAll('+', ' + ')).join(' / ')

const TRACKED: Record<string, string> = { b: 'bold', u: 'underline', y: 'redo', z: 'undo' }

export function trackShortcut({ key, metaKey, ctrlKey, altKey, shiftKey }: KeyboardEvent): void {
  const name = TRACKED[key.toLowerCase()]
  if (!name || altKey || !(metaKey || ctrlKey)) return
  eventTracker.track(`memo_editor_toolbar_${name === 'undo' && shiftKey ? 'redo' : name}`)
}
