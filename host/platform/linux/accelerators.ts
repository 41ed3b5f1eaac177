/** Modifiers as the host writes them, and as GTK does. */
const MODIFIERS: Record<string, string> = {
  commandorcontrol: '<Primary>',
  cmdorctrl: '<Primary>',
  control: '<Primary>',
  ctrl: '<Primary>',
  command: '<Super>',
  cmd: '<Super>',
  meta: '<Super>',
  super: '<Super>',
  alt: '<Alt>',
  option: '<Alt>',
  shift: '<Shift>',
}

const KEYS: Record<string, string> = {
  ',': 'comma',
  '.': 'period',
  '/': 'slash',
  '\\': 'backslash',
  ';': 'semicolon',
  "'": 'apostrophe',
  '[': 'bracketleft',
  ']': 'bracketright',
  '`': 'grave',
  '-': 'minus',
  '=': 'equal',
  plus: 'plus',
  space: 'space',
  enter: 'Return',
  return: 'Return',
  esc: 'Escape',
  escape: 'Escape',
  tab: 'Tab',
  backspace: 'BackSpace',
  delete: 'Delete',
  insert: 'Insert',
  home: 'Home',
  end: 'End',
  pageup: 'Page_Up',
  pagedown: 'Page_Down',
  up: 'Up',
  down: 'Down',
  left: 'Left',
  right: 'Right',
}

/** "CommandOrControl+Shift+N" as GTK writes it: "<Primary><Shift>n". Null for keys that make no sense. */
export function gtkAccelerator(text: string): string | null {
  // The key itself may be a plus: "Ctrl++".
  const parts = text
    .replace(/\+\+$/, '+plus')
    .split('+')
    .map((part) => part.trim().toLowerCase())
  const key = parts.pop() ?? ''
  const modifiers = parts.map((part) => MODIFIERS[part])
  const name =
    KEYS[key] ??
    (/^n\d$/.test(key) ? `KP_${key[1]}` : null) ??
    (/^([a-z0-9]|f\d{1,2})$/.test(key) ? key : undefined)
  if (!name || modifiers.includes(undefined)) return null
  return [...new Set(modifiers)].join('') + (/^f\d/.test(name) ? name.toUpperCase() : name)
}
