/**
 * Control characters that texts from files and other programs sometimes hold. They show as nothing, or as
 * boxes, and some formats refuse them. Tabs and line ends are no such characters.
 */
const CONTROL_CHARACTERS = /[\x00-\x08\x0B\x0C\x0E-\x1F]/g

export const stripControlChars = (text: string): string => text.replace(CONTROL_CHARACTERS, '')

export const hasControlChars = (text: string): boolean => text.search(CONTROL_CHARACTERS) >= 0

/** The one that ends a text for many programs, the service's database among them. */
export const withoutNul = (text: string): string => text.replaceAll('\0', '')

const NAMES =
  'NUL SOH STX ETX EOT ENQ ACK BEL BS HT LF VT FF CR SO SI DLE DC1 DC2 DC3 DC4 NAK SYN ETB CAN EM SUB ESC FS GS RS US'.split(
    ' ',
  )

export interface ControlCharacter {
  code: number
  /** "\x1B" */
  hex: string
  /** "U+001B" */
  unicode: string
  name: string
  count: number
}

/** Which control characters a text holds, and how many of each. */
export function reportControlChars(text: string): ControlCharacter[] {
  const counts = new Map<number, number>()
  for (const [character] of text.matchAll(CONTROL_CHARACTERS)) {
    const code = character.charCodeAt(0)
    counts.set(code, (counts.get(code) ?? 0) + 1)
  }
  return [...counts]
    .sort(([a], [b]) => a - b)
    .map(([code, count]) => {
      const digits = code.toString(16).toUpperCase()
      const name = NAMES[code] === 'GS' ? 'GS (Group Separator)' : (NAMES[code] ?? 'CTRL')
      return {
        code,
        hex: `\\x${digits.padStart(2, '0')}`,
        unicode: `U+${digits.padStart(4, '0')}`,
        name,
        count,
      }
    })
}
