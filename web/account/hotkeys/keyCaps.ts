const ARROWS = {
  arrowup: '↑',
  arrowdown: '↓',
  arrowleft: '←',
  arrowright: '→',
  up: '↑',
  down: '↓',
  left: '←',
  right: '→',
}

const MAC_KEY_SYMBOLS: Record<string, string> = {
  ...ARROWS,
  ctrl: '⌃',
  meta: '⌘',
  alt: '⌥',
  shift: '⇧',
  enter: '↩',
}

const capitalised = (name: string) => name.charAt(0).toUpperCase() + name.slice(1)

/** A key text as it stands on the keyboard: "Shift+Meta+N" is "⇧ + ⌘ + N" on a Mac. */
export function keyCap(key: string, isMac: boolean): string {
  const symbols: Record<string, string> = isMac ? MAC_KEY_SYMBOLS : ARROWS
  return key
    .split('+')
    .map((name) => symbols[name.toLowerCase()] ?? capitalised(name))
    .join(' + ')
}
