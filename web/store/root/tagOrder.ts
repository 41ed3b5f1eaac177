import type { SidebarTag } from './state'

let codes: Map<string, number> | undefined

/**
 * The GBK codes of all characters that it has. Browsers read GBK but do not write it, so the table is
 * made by reading every code once.
 */
function gbkCodes(): Map<string, number> {
  if (codes) return codes
  codes = new Map()
  const decoder = new TextDecoder('gbk')
  for (let lead = 0x81; lead <= 0xfe; lead += 1)
    for (let trail = 0x40; trail <= 0xfe; trail += 1) {
      const character = decoder.decode(Uint8Array.of(lead, trail))
      if (character.length === 1 && character !== '\uFFFD') codes.set(character, (lead << 8) | trail)
    }
  return codes
}

/** Sorts like the GBK bytes of the text, which is the pinyin order of common Chinese characters. */
export function gbkSortKey(text: string): string {
  const hex = (code: number) => code.toString(16).padStart(2, '0')
  const codeOf = (character: string) =>
    character <= '\x7F' ? character.charCodeAt(0) : (gbkCodes().get(character) ?? 0xffff)
  return Array.from(text, (character) => hex(codeOf(character))).join('')
}

/** Tags that the user put in order come first, in that order; the others follow by name. */
export function sortTags(tags: readonly SidebarTag[]): SidebarTag[] {
  const keyed = tags.map((tag) => ({
    tag,
    place: tag.order && tag.order > 0 ? tag.order : Infinity,
    letters: gbkSortKey(tag.name),
  }))
  keyed.sort((a, b) =>
    a.place === b.place ? (a.letters < b.letters ? -1 : Number(a.letters > b.letters)) : a.place - b.place,
  )
  return keyed.map(({ tag }) => tag)
}
