import { createI18n, type MessageContext } from 'vue-i18n'
import {
  fillText,
  languageOf,
  messagesOf,
  type Language,
  type TextSection,
  type TextValues,
} from '@common/texts/define'

const sections = Object.values(
  import.meta.glob<TextSection>(['../../common/texts/*.ts', '!**/*.test.ts', '!**/define.ts'], {
    eager: true,
    import: 'default',
  }),
)

/** Without a signed-in user the client speaks Chinese; an unknown language of theirs asks the system. */
export function choosePageLanguage(userLanguage: string | undefined, systemLanguage: string): Language {
  if (!userLanguage) return 'zh'
  return languageOf(userLanguage) ?? languageOf(systemLanguage) ?? 'en'
}

export function createTranslations(language: Language) {
  return createI18n({
    legacy: false,
    locale: language,
    fallbackLocale: 'en',
    messages: {
      zh: messagesOf(sections, 'zh'),
      en: messagesOf(sections, 'en'),
      'zh-TW': messagesOf(sections, 'zh-TW'),
    },
    // Our texts hold addresses, "@" and braces, which the library would read as syntax of its own.
    messageCompiler: (message) => {
      const text = String(message)
      return ({ values }: MessageContext) => fillText(text, values as TextValues)
    },
  })
}

type Translations = ReturnType<typeof createTranslations>

let page: Translations

export const usePageTranslations = (translations: Translations) => void (page = translations)

/** A text in the page's language, for plain code. Components take `t` from `useI18n()`. */
export const translate = (key: string, values: TextValues = {}): string => page.global.t(key, values)
