/** What a key press means to the field that waits for a new hotkey. */
import { belongsToTexts, type HotkeyBinding, keyCodeToName, normalizeHotkey } from '@common/hotkeys'
import { isMac } from '@web/services'

export type Capture =
  | { kind: 'key'; key: string }
  | { kind: 'leave' | 'remove' | 'wait' }
  /** With the key of the text that says why. */
  | { kind: 'refused'; text: string }

type Press = Pick<KeyboardEvent, 'key' | 'code' | 'keyCode' | 'ctrlKey' | 'metaKey' | 'shiftKey' | 'altKey'>

/** By their place on the keyboard. */
const ACCEPTED_CODES =
  /^((Digit|Numpad)\d|Key[A-Z]|F([1-9]|1[0-2])|(Numpad)?Enter|(Intl)?Backslash|Arrow(Up|Down|Left|Right)|Comma|Period|Slash|Semicolon|Quote|Bracket(Left|Right)|Minus|Equal)$/
const MODIFIER_KEYS = /^(Shift|Control|Alt|Meta)(Left|Right)?$/
/** They belong to the editors. */
const RESERVED = ['Meta+Enter', 'Ctrl+Enter', 'Shift+Enter']

const comparable = (key: string) => normalizeHotkey(key).toLowerCase()
export const isSameKey = (a: string, b: string): boolean => comparable(a) === comparable(b)

export const keysOf = (binding: Pick<HotkeyBinding, 'key'> | undefined): string[] =>
  [binding?.key ?? []].flat().filter(Boolean)

export const isBound = (hotkeys: readonly HotkeyBinding[], key: string): boolean =>
  hotkeys.flatMap(keysOf).some((bound) => isSameKey(bound, key))

export function captureKey({ key, code, keyCode, ctrlKey, metaKey, shiftKey, altKey }: Press): Capture {
  if (key === 'Escape') return { kind: 'leave' }
  if (key === 'Backspace' || key === 'Delete') return { kind: 'remove' }
  if (key === 'Process' || MODIFIER_KEYS.test(key) || MODIFIER_KEYS.test(code)) return { kind: 'wait' }
  // The page knows keys by these names alone: one without a name could be stored, but never pressed.
  const name = keyCodeToName(keyCode)
  if (key === 'Dead' || !ACCEPTED_CODES.test(code) || !name)
    return { kind: 'refused', text: 'pages.Account.hotkey.info1' }
  const modifiers = [ctrlKey && 'Ctrl', metaKey && 'Meta', shiftKey && 'Shift', altKey && 'Alt'].filter(
    Boolean,
  )
  if (modifiers.length === 0) return { kind: 'refused', text: 'pages.Account.hotkey.info' }
  const pressed = [...modifiers, name].join('+')
  if (RESERVED.some((reserved) => isSameKey(reserved, pressed)))
    return { kind: 'refused', text: 'pages.Hotkey.hotkeyAlreadyBind' }
  if (belongsToTexts(pressed, isMac())) return { kind: 'refused', text: 'pages.Hotkey.belongsToTexts' }
  return { kind: 'key', key: pressed }
}
