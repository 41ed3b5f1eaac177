import { isText } from '@common/checks'
import { fillText, languageFor, messagesOf, type Messages, type TextValues } from '@common/texts/define'
import commonTexts from '@common/texts/common'
import boxTexts from '@common/texts/hostBoxes'
import hostTexts from '@common/texts/host'
import pinWindowTexts from '@common/texts/pinWindow'
import type { StoreManager } from './settings'

const DEFAULT_LANGUAGE = 'zh'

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

  $t = (key: string, values?: TextValues): string => textIn(this.locale, key, values)
}

/** Answers the key itself when there is no such text. */
export function textIn(languageCode: string, key: string, values?: TextValues): string {
  const language = languageFor(languageCode)
  let found: Messages | string | undefined = messagesOf(
    [commonTexts, hostTexts, boxTexts, pinWindowTexts],
    language,
  )
  for (const part of key.split('.')) if (typeof found === 'object') found = found[part]
  return typeof found === 'string' ? fillText(found, values) : key
}
