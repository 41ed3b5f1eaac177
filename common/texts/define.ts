export const LANGUAGES = ['zh', 'en', 'zh-TW'] as const
export type Language = (typeof LANGUAGES)[number]

/** Each as its own readers write it. */
export const LANGUAGE_NAMES: Record<Language, string> = {
  zh: '简体中文',
  en: 'English',
  'zh-TW': '繁體中文',
}

/**
 * The language of ours that a language code means: "zh_TW" and "zh-Hant-HK" are written in traditional
 * characters, every other Chinese in simplified ones. Null for a language that the client does not speak.
 */
export function languageOf(code: string | null | undefined): Language | null {
  const text = (code ?? '').replace('_', '-').toLowerCase()
  if (text.startsWith('zh-tw') || text.startsWith('zh-hant')) return 'zh-TW'
  if (text.startsWith('zh')) return 'zh'
  return LANGUAGES.find((language) => language === text.slice(0, 2)) ?? null
}

/**
 * The language to speak with somebody who reads this one: English, where we don't speak theirs. It is Chinese for whoever
 * has named none.
 */
export const languageFor = (code: string | null | undefined): Language =>
  languageOf(code) ?? (code ? 'en' : 'zh')

/** One text in every language, side by side, so that a missing one is seen at once. */
export type Text = Record<Language, string>
export interface TextTree {
  [key: string]: Text | TextTree
}

const isText = (node: Text | TextTree): node is Text =>
  typeof node.en === 'string' && typeof node.zh === 'string'

/**
 * Declares one section of the texts that users read. The name of the section is the first part of
 * each key: `defineTexts('login', { title: … })` is read with `t('login.title')`.
 */
export function defineTexts<const Tree extends TextTree>(section: string, texts: Tree) {
  return { section, texts }
}

export type TextSection = ReturnType<typeof defineTexts<TextTree>>

export interface Messages {
  [key: string]: string | Messages
}

/**
 * The texts of one language, nested by the parts of their keys. Sections of one name become one; a key that two
 * of them claim is a fault.
 */
export function messagesOf(sections: readonly TextSection[], language: Language): Messages {
  const messages: Messages = {}
  const add = (target: Messages, tree: TextTree, path = '') => {
    for (const [key, node] of Object.entries(tree)) {
      const known = Object.hasOwn(target, key) ? target[key] : undefined
      if (typeof known === 'string' || (known && isText(node)))
        throw new Error(`The text "${path}${key}" is claimed twice`)
      if (isText(node)) target[key] = node[language]
      else add((target[key] = known ?? {}), node, `${path}${key}.`)
    }
  }
  for (const { section, texts } of sections) add(messages, { [section]: texts })
  return messages
}

export type TextValues = Record<string, string | number>

/**
 * The text with its {placeholders} filled in. Of a text with forms, "one memo | {count} memos", the
 * first is for a count of 1 and the second for every other.
 */
export function fillText(text: string, values: TextValues = {}): string {
  const [one = text, many] = text.split(' | ')
  const form = many === undefined || Number(values.count) === 1 ? one : many
  return form.replace(/\{(\w+)\}/g, (placeholder, name: string) => String(values[name] ?? placeholder))
}
