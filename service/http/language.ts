import { languageFor, languageOf, type Language } from '@common/texts/define'
import type { ServiceRequest } from './exchange'
import type { Fields } from './fields'

/** The language of the page that asks; where it tells none, the one that the request names. */
export function languageOfRequest(fields: Fields, request: ServiceRequest): Language {
  const accepted = (request.headers['accept-language'] ?? '').split(',').map((entry) => entry.split(';')[0])
  for (const code of [...accepted, fields.text('language')]) {
    const language = languageOf(code?.trim())
    if (language) return language
  }
  return languageFor(accepted[0])
}
