import type { Emoji } from '@web/store'

interface EmojiGroup {
  name: string
  emojis: { emoji: string; name: string }[]
}

/** The emojis whose English or Chinese name holds the words, by category, in the order of the catalogue. */
export function emojiGroups(catalogue: readonly Emoji[], search: string, isEnglish: boolean): EmojiGroup[] {
  const words = search.trim().toLowerCase()
  const groups = new Map<string, EmojiGroup>()
  for (const { emoji, en_name, zh_name, en_category, zh_category } of catalogue) {
    if (![en_name, zh_name].some((name) => name.toLowerCase().includes(words))) continue
    const name = isEnglish ? en_category : zh_category
    const group = groups.get(name) ?? { name, emojis: [] }
    group.emojis.push({ emoji, name: isEnglish ? en_name : zh_name })
    groups.set(name, group)
  }
  return [...groups.values()]
}
