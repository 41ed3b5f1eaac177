import { isText } from '@common/checks'
import { LANGUAGES, messagesOf, type Messages } from '@common/texts/define'
import commonTexts from '@common/texts/common'
import hostTexts from '@common/texts/host'
import boxTexts from '@common/texts/hostBoxes'
import type { StoreManager } from './settings'

const DEFAULT_LANGUAGE = 'zh'
/** Where a text is looked up when the language of the user has none. The pages do the same. */
const FALLBACK_LANGUAGE = 'en'

const messageCatalogue = new Map<string, Messages>(
  LANGUAGES.map((language) => [language, messagesOf([commonTexts, hostTexts, boxTexts], language)]),
)

/** The texts of menus and boxes, in the language that the main page last reported. */
export class Translator {
  locale = DEFAULT_LANGUAGE

  constructor(private readonly store: StoreManager) {}

  init(): void {
    this.locale = this.store.get('lang', DEFAULT_LANGUAGE, isText)
  }

  changeLang(code: string): void {
    this.locale = code
    this.store.set('lang', code)
  }

  $t = (key: string, values?: Readonly<Record<string, string>>): string => textIn(this.locale, key, values)
}

/** Answers the key itself when no language knows it. */
export function textIn(language: string, key: string, values: Readonly<Record<string, string>> = {}): string {
  const text = lookUp(key, language) ?? lookUp(key, FALLBACK_LANGUAGE) ?? key
  return text.replace(/\{(\w+)\}/g, (placeholder, name: string) => values[name] ?? placeholder)
}

function lookUp(key: string, language: string): string | undefined {
  let value: Messages | string | undefined = messageCatalogue.get(language)
  for (const part of key.split('.')) if (typeof value === 'object') value = value[part]
  return typeof value === 'string' && value !== '' ? value : undefined
}
