import type shortcutTexts from './texts/shortcuts'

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

type Keys = HotkeyBinding['key']
type Texts = (typeof shortcutTexts)['texts']['sheetPages']

interface Hotkey {
  /** On a Mac, and elsewhere. A list belongs to an editor. Null where the user gives it its first key. */
  keys: readonly [onMac: Keys, elsewhere: Keys] | null
  /** Its text among the settings. */
  setting: keyof Texts['preferences']['shortcut']
  /** Its place in the overview of keys, and its text there. */
  overview: readonly [place: number, text: keyof Texts['shortcuts']['app']] | null
  /** Where it is offered: only by a desktop client, not on HarmonyOS, only with the agent. */
  isDesktopOnly?: true
  isNotOnOhos?: true
  needsAgent?: true
}

/**
 * Every hotkey there is, in the order of the settings. They and the overview of keys are made from this list. The
 * compiler asks for its texts, and the host for what a key of the desktop client does.
 */
const HOTKEYS = {
  new: {
    keys: ['Shift+Meta+N', 'Ctrl+Shift+N'],
    setting: 'newNote',
    overview: [2, 'newMemo'],
    isDesktopOnly: true,
    isNotOnOhos: true,
  },
  edit: { keys: ['Meta+/', 'Ctrl+/'], setting: 'fastInput', overview: [3, 'focusInput'] },
  newBlank: { keys: [['Enter'], ['Enter']], setting: 'newLine', overview: [4, 'newBlank'] },
  save: {
    keys: [
      ['Meta+Enter', 'Shift+Enter'],
      ['Ctrl+Enter', 'Shift+Enter'],
    ],
    setting: 'saveNote',
    overview: [5, 'saveMemo'],
  },
  agentSend: {
    keys: [['Enter'], ['Enter']],
    setting: 'agentSend',
    overview: [6, 'agentSend'],
    needsAgent: true,
  },
  search: { keys: ['Meta+K', 'Ctrl+K'], setting: 'search', overview: [1, 'search'] },
  password: { keys: ['Shift+Meta+L', 'Ctrl+Shift+L'], setting: 'enablePasswordLock', overview: [7, 'lock'] },
  toggleSidebar: { keys: ['Meta+\\', 'Ctrl+\\'], setting: 'toggleSidebar', overview: [8, 'toggleSidebar'] },
  home: { keys: ['Shift+Meta+F', 'Ctrl+Shift+F'], setting: 'home', overview: [10, 'home'] },
  reload: { keys: ['Meta+R', 'Ctrl+R'], setting: 'reload', overview: [9, 'refresh'], isDesktopOnly: true },
  open: {
    keys: ['Shift+Meta+O', 'Ctrl+Shift+O'],
    setting: 'toggleKovra',
    overview: [12, 'open'],
    isDesktopOnly: true,
    isNotOnOhos: true,
  },
  agent: {
    keys: ['Alt+Meta+A', 'Alt+Shift+A'],
    setting: 'openAgent',
    overview: null,
    isDesktopOnly: true,
    needsAgent: true,
  },
  settings: { keys: null, setting: 'openPreferences', overview: [11, 'setting'], isDesktopOnly: true },
} as const satisfies Record<string, Hotkey>

export type HotkeyAction = keyof typeof HOTKEYS

/** What the desktop host does. */
export type HostAction = {
  [Action in HotkeyAction]: (typeof HOTKEYS)[Action] extends { isDesktopOnly: true } ? Action : never
}[HotkeyAction]

export const allHotkeys = Object.entries<Hotkey>(HOTKEYS).map(([action, hotkey]) => ({
  ...hotkey,
  action: action as HotkeyAction,
}))

export const bindingOf = (action: HotkeyAction, key: Keys): HotkeyBinding => ({
  key,
  action,
  label: `pages.Hotkey.${action === 'edit' ? 'input' : action}`,
  hideInWeb: 'isDesktopOnly' in HOTKEYS[action],
  special: typeof key !== 'string',
})

/** The hotkeys of a new installation. */
export const defaultHotkeys = (isMac: boolean): HotkeyBinding[] =>
  allHotkeys.flatMap(({ action, keys }) => (keys ? [bindingOf(action, keys[isMac ? 0 : 1])] : []))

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
