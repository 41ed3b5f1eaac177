import { watch } from 'vue'
import { createI18n, type MessageContext } from 'vue-i18n'
import {
  fillText,
  languageOf,
  messagesOf,
  type Language,
  type Messages,
  type TextSection,
  type TextValues,
} from '@common/texts/define'
import { useRootStore } from '@web/store'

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

type MessageTree = { [key: string]: MessageTree | ((context: MessageContext) => string) }

/**
 * The texts as the functions that the library would make of them. Its own syntax stays out of it: our texts
 * hold addresses, "@" and "|" as they are.
 */
const asFunctions = (messages: Messages): MessageTree =>
  Object.fromEntries(
    Object.entries(messages).map(([key, message]) => [
      key,
      typeof message === 'string'
        ? ({ values }: MessageContext) => fillText(message, values as TextValues)
        : asFunctions(message),
    ]),
  )

const textsIn = (language: Language) => asFunctions(messagesOf(sections, language))

/** Holds one language until the page changes to another. There is none to fall back to: all have every text. */
export const createTranslations = (language: Language) =>
  createI18n({ legacy: false, locale: language as string, messages: { [language]: textsIn(language) } })

type Translations = ReturnType<typeof createTranslations>

let page: Translations

/** Makes these the texts of the page, and keeps to the language of whoever signs in. */
export function usePageTranslations(translations: Translations): void {
  page = translations
  setPageLanguage(translations.global.locale.value as Language)
  const root = useRootStore()
  watch(
    () => root.me?.language,
    (language) => language && setPageLanguage(choosePageLanguage(language, navigator.language)),
  )
}

export const pageLanguage = (): Language => page.global.locale.value as Language

export function setPageLanguage(language: Language): void {
  const { availableLocales, locale, setLocaleMessage } = page.global
  if (!availableLocales.includes(language)) setLocaleMessage(language, textsIn(language))
  locale.value = language
  document.documentElement.lang = language
}

/** A text in the page's language, for plain code. Components take `t` from `useI18n()`. */
export const translate = (key: string, values: TextValues = {}): string => page.global.t(key, values)
