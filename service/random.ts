import type { Backend } from './backend'

/** A random text of letters, digits, "-" and "_". */
export function randomText({ randomBytes }: Pick<Backend, 'randomBytes'>, bytes: number): string {
  return Buffer.from(randomBytes(bytes)).toString('base64url')
}

/** Random characters of an alphabet of at most 256. */
export function randomCharacters(
  { randomBytes }: Pick<Backend, 'randomBytes'>,
  length: number,
  alphabet: string,
): string {
  return Array.from(randomBytes(length), (byte) => alphabet[byte % alphabet.length]).join('')
}
