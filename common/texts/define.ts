export const LANGUAGES = ['zh', 'en', 'zh-TW'] as const
export type Language = (typeof LANGUAGES)[number]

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

/** The texts of one language, nested by the parts of their keys. */
export function messagesOf(sections: readonly TextSection[], language: Language): Messages {
  const pick = (tree: TextTree): Messages =>
    Object.fromEntries(
      Object.entries(tree).map(([key, node]) => [key, isText(node) ? node[language] : pick(node)]),
    )
  const messages: Messages = {}
  for (const { section, texts } of sections) {
    const already = messages[section]
    messages[section] = { ...(typeof already === 'object' ? already : {}), ...pick(texts) }
  }
  return messages
}
