import { markRaw, watch } from 'vue'
import { createI18n, type MessageContext, type MessageResolver } from 'vue-i18n'
import { isRecord } from '@common/checks'
import { fillText, languageOf, type Language, type Messages, type TextValues } from '@common/texts/define'
import { newestWins } from '@web/services'
import { asText, storedValue, useRootStore } from '@web/store'

/** The build makes one file of the catalogue for each language: `scripts/textsByLanguage.ts`. */
const CATALOGUES: Record<Language, () => Promise<{ default: Messages }>> = {
  zh: () => import('virtual:texts/zh'),
  en: () => import('virtual:texts/en'),
  'zh-TW': () => import('virtual:texts/zh-TW'),
}

/** What this device spoke last, for whoever signs in next. */
export const deviceLanguage = storedValue('device:language', asText())

/**
 * Without a signed-in user the client goes on as this device knows it, and begins in Chinese. An unknown language of a
 * user asks the system.
 */
export function choosePageLanguage(
  userLanguage: string | undefined,
  systemLanguage: string,
  lastLanguage?: string | null,
): Language {
  if (!userLanguage) return languageOf(lastLanguage) ?? 'zh'
  return languageOf(userLanguage) ?? languageOf(systemLanguage) ?? 'en'
}

/**
 * Finds a text by its key, as the function that the library would make of it. Its own syntax stays out of it: our texts
 * hold addresses, "@" and "|" as they are.
 */
function findText(messages: unknown, key: string): ((context: MessageContext) => string) | null {
  let found = messages
  for (const part of key.split('.'))
    found = isRecord(found) && Object.hasOwn(found, part) ? found[part] : undefined
  return typeof found === 'string' ? ({ values }) => fillText(found, values as TextValues) : null
}

// Raw, because a page needs few of its texts, and none of them ever changes.
const textsIn = async (language: Language) => markRaw((await CATALOGUES[language]()).default)

/** Holds one language until the page changes to another. There is none to fall back to: all have every text. */
export const createTranslations = async (language: Language) =>
  createI18n({
    legacy: false,
    locale: language as string,
    messages: { [language]: await textsIn(language) },
    messageResolver: findText as MessageResolver,
  })

type Translations = Awaited<ReturnType<typeof createTranslations>>

let page: Translations

/** Makes these the texts of the page, and keeps to the language of whoever signs in. */
export function usePageTranslations(translations: Translations): void {
  page = translations
  showLanguage(pageLanguage())
  const root = useRootStore()
  watch(
    () => root.me?.language,
    (language) => language && setPageLanguage(choosePageLanguage(language, navigator.language)),
  )
}

function showLanguage(language: Language) {
  document.documentElement.lang = language
  deviceLanguage.write(language)
}

export const pageLanguage = (): Language => page.global.locale.value as Language

const beginChange = newestWins()

export async function setPageLanguage(language: Language): Promise<void> {
  const isNewest = beginChange()
  const { availableLocales, locale, setLocaleMessage } = page.global
  if (!availableLocales.includes(language)) setLocaleMessage(language, await textsIn(language))
  if (!isNewest()) return
  locale.value = language
  showLanguage(language)
}

/** A text in the page's language, for plain code. Components take `t` from `useI18n()`. */
export const translate = (key: string, values: TextValues = {}): string => page.global.t(key, values)
