import { sha256 } from '@noble/hashes/sha2.js'
import { bytesToHex, utf8ToBytes } from '@noble/hashes/utils.js'
import { textOf } from './query'

export type ParameterValue =
  string | number | boolean | null | undefined | readonly ParameterValue[] | { [key: string]: ParameterValue }
export type Parameters = Record<string, ParameterValue>

/** The digest behind request signatures and fingerprints, as hexadecimal text. */
export function textDigest(text: string): string {
  return bytesToHex(sha256(utf8ToBytes(text)))
}

const byCodeUnits = (a: string, b: string) => (a < b ? -1 : a > b ? 1 : 0)

/** The parameters with their keys in ascending order of their code units. */
function sortByKey(parameters: Parameters): Parameters {
  return Object.fromEntries(Object.entries(parameters).sort(([a], [b]) => byCodeUnits(a, b)))
}

const isBlank = (value: unknown) => value === null || value === false || value === '' || Number.isNaN(value)

/**
 * Signs a set of parameters with the secret that client and service share.
 * Both sides call this, so a request proves that nothing in it was changed on the way.
 */
export function signParameters(parameters: Parameters, secret: string): string {
  // Signed is what travels: JSON drops entries without a value.
  const sent = sortByKey(JSON.parse(JSON.stringify(parameters)) as Parameters)
  const pairs: string[] = []
  for (const [key, value] of Object.entries(sent)) {
    if (isBlank(value)) continue
    if (Array.isArray(value)) for (const text of sortedTexts(value)) pairs.push(`${key}[]=${text}`)
    else pairs.push(`${key}=${textOf(value)}`)
  }
  return textDigest(pairs.join('&') + secret)
}

/** By code units, not by a language's order: client and service may run in different languages. */
function sortedTexts(elements: readonly ParameterValue[]): string[] {
  return elements.map(textOf).sort(byCodeUnits)
}
