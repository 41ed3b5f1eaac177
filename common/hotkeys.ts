/** What a key combination does. */
export interface HotkeyBinding {
  /** Modifiers and one key, "Ctrl+Shift+N". Any text of a list triggers the action. */
  key: string | readonly string[]
  action: HotkeyAction
  /** Key of the text that names it. */
  label: string
  /** Works only where a desktop host listens. */
  hideInWeb: boolean
  /** Belongs to an editor, which acts on it while it has the focus. */
  special: boolean
}

export type HotkeyAction =
  | 'new'
  | 'edit'
  | 'newBlank'
  | 'save'
  | 'agentSend'
  | 'search'
  | 'password'
  | 'toggleSidebar'
  | 'home'
  | 'reload'
  | 'open'
  | 'agent'
  /** Has a binding only once the user gives it a key. */
  | 'settings'

type Keys = string | readonly string[]

function binding(
  action: HotkeyAction,
  onMac: Keys,
  elsewhere: Keys,
  marks: Partial<Pick<HotkeyBinding, 'hideInWeb' | 'special'>> = {},
) {
  const label = `pages.Hotkey.${action === 'edit' ? 'input' : action}`
  return (isMac: boolean): HotkeyBinding => ({
    key: isMac ? onMac : elsewhere,
    action,
    label,
    hideInWeb: false,
    special: false,
    ...marks,
  })
}

const BINDINGS = [
  binding('new', 'Shift+Meta+N', 'Ctrl+Shift+N', { hideInWeb: true }),
  binding('edit', 'Meta+/', 'Ctrl+/'),
  binding('newBlank', ['Enter'], ['Enter'], { special: true }),
  binding('save', ['Meta+Enter', 'Shift+Enter'], ['Ctrl+Enter', 'Shift+Enter'], { special: true }),
  binding('agentSend', ['Enter'], ['Enter'], { special: true }),
  binding('search', 'Meta+K', 'Ctrl+K'),
  binding('password', 'Shift+Meta+L', 'Ctrl+Shift+L'),
  binding('toggleSidebar', 'Meta+\\', 'Ctrl+\\'),
  binding('home', 'Shift+Meta+F', 'Ctrl+Shift+F'),
  binding('reload', 'Meta+R', 'Ctrl+R', { hideInWeb: true }),
  binding('open', 'Shift+Meta+O', 'Ctrl+Shift+O', { hideInWeb: true }),
  binding('agent', 'Alt+Meta+A', 'Alt+Shift+A', { hideInWeb: true }),
]

/** The hotkeys of a new installation. */
export const defaultHotkeys = (isMac: boolean): HotkeyBinding[] => BINDINGS.map((make) => make(isMac))

/** A stored list, completed with the hotkeys that came later. A key that belongs to texts is given back to them. */
export function mergeHotkeys(saved: unknown, isMac: boolean): HotkeyBinding[] {
  const defaults = defaultHotkeys(isMac)
  if (!Array.isArray(saved)) return defaults
  const known = (saved as HotkeyBinding[]).map((binding) =>
    typeof binding.key === 'string' && belongsToTexts(binding.key, isMac) ? { ...binding, key: '' } : binding,
  )
  const actions = new Set(known.map(({ action }) => action))
  return [...known, ...defaults.filter(({ action }) => !actions.has(action))]
}

const MODIFIERS = ['Ctrl', 'Meta', 'Shift', 'Alt']
const MODIFIER_NAMES: Record<string, string> = { Control: 'Ctrl', Cmd: 'Meta' }

/** The one form in which two key texts can be compared: "Shift+Cmd+N" becomes "Meta+Shift+N". */
export function normalizeHotkey(text: string): string {
  const parts = text.split('+').map((part) => MODIFIER_NAMES[part.trim()] ?? part.trim())
  const key = parts.findLast((part) => part && !MODIFIERS.includes(part))
  return [...MODIFIERS.filter((modifier) => parts.includes(modifier)), ...(key ? [key] : [])].join('+')
}

/**
 * Whether a key writes or edits wherever one writes. As a hotkey it would be lost there, in every program. The option key
 * of a Mac writes further letters.
 */
export function belongsToTexts(hotkey: string, isMac: boolean): boolean {
  const writing = isMac ? '(Shift\\+)?(Alt\\+)?' : '(Shift\\+)?'
  const moving = `${writing}(left|right|up|down)`
  const editing = `${isMac ? 'Meta' : 'Ctrl'}\\+(${moving}|[ABCUVXYZ]|Shift\\+[VZH78])`
  return new RegExp(`^(${writing}(?!f\\d)[^+]+|${editing})$`, 'i').test(normalizeHotkey(hotkey))
}

const KEY_NAMES: Record<number, string> = {
  8: 'backspace',
  9: 'tab',
  13: 'enter',
  16: 'shift',
  17: 'ctrl',
  18: 'alt',
  19: 'pause',
  20: 'capslock',
  27: 'esc',
  32: 'space',
  33: 'pageup',
  34: 'pagedown',
  35: 'end',
  36: 'home',
  37: 'left',
  38: 'up',
  39: 'right',
  40: 'down',
  45: 'insert',
  46: 'delete',
  106: '*',
  107: '+',
  109: '-',
  110: '.',
  111: '/',
  186: ';',
  187: '=',
  188: ',',
  189: '-',
  190: '.',
  191: '/',
  219: '[',
  220: '\\',
  221: ']',
  222: "'",
}

/** The name of a browser's key code, as hotkey texts write it; undefined for keys that have none. */
export function keyCodeToName(code: number): string | undefined {
  if ((code >= 65 && code <= 90) || (code >= 48 && code <= 57)) return String.fromCharCode(code)
  if (code >= 96 && code <= 105) return `n${code - 96}`
  if (code >= 112 && code <= 123) return `f${code - 111}`
  return KEY_NAMES[code]
}

const MAC_SIGNS: Record<string, string> = { Meta: '⌘', Ctrl: '⌃', Shift: '⇧', Alt: '⌥' }

/** A key text as people know it from their keyboard: "⌘+K". */
export function displayHotkey(key: string, isMac: boolean): string {
  return isMac ? key.replace(/Meta|Ctrl|Shift|Alt/g, (name) => MAC_SIGNS[name] ?? name) : key
}
