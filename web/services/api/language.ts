import { languageOf, type Language } from '@common/texts/define'
import type { ClientEnvironment, PageState } from '../environment'

/** The language for what the services themselves say: the user's, else that of their system. */
export function languageOfUser(environment: ClientEnvironment, page: PageState): Language {
  const code = page.user()?.language || environment.systemLanguage
  return code ? (languageOf(code) ?? 'en') : 'zh'
}
