import { isRecord, isText } from '@common/checks'

const SECRET_NAME = /token$|password|passcode|secret|authorization/i

/**
 * Hides secrets in a finished line. Every line of every log passes here, those of the pages included:
 * users attach the files to their feedback.
 */
export function maskSecrets(line: string): string {
  return line.replace(/\bBearer\s+[\w.|~+/=-]+/gi, 'Bearer ***').replace(
    // A quoted value ends at a quote like its first: JSON inside JSON has backslashes before both.
    /(\w*(?:token|password|passcode|secret|authorization|signature)\\*["']?\s*[:=]\s*)(?:(\\*)(["']).*?(?:(?<!\\)\2\3|$)|[^\s"'&,;)}\]]+)/gim,
    '$1***',
  )
}

/** A copy that is safe to log: the text of a memo becomes "*", at any depth. */
export function withoutMemoText(value: unknown): unknown {
  if (Array.isArray(value)) return value.map(withoutMemoText)
  if (!isRecord(value)) return value
  return Object.fromEntries(
    Object.entries(value).map(([name, inner]) => [
      name,
      name === 'content' && isText(inner) && inner !== '' ? '*' : withoutMemoText(inner),
    ]),
  )
}

/** A copy without tokens and passwords, for records that are written to a file. */
export const withoutSecrets = (record: Record<string, unknown>): Record<string, unknown> =>
  Object.fromEntries(Object.entries(record).filter(([name]) => !SECRET_NAME.test(name)))
