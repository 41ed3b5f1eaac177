import { isRecord, isText } from '@common/checks'

const SECRET_NAME = /token$|password|passcode|secret|authorization/i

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
