/**
 * What of a memo travels between devices as it is: texts that the latest change decides. Its content, attachments,
 * dates, pin and deletion have rules of their own.
 *
 * A new field is a line in each of the first two lists here, and a column in the service's table of memos.
 */
export interface PlainFields {
  /** The kind of client that wrote the memo: "web", "ios", "wechat"… */
  source: string
  /** How the memo came into being: "human", "import", "ai"… */
  memo_from: string
}

/** What a memo has where nobody has set the field. */
export const UNSET_FIELDS: Readonly<PlainFields> = { source: 'web', memo_from: 'human' }

export const PLAIN_FIELDS = Object.keys(UNSET_FIELDS) as readonly (keyof PlainFields)[]

type Source = Partial<PlainFields>

const fill = (valueOf: (field: keyof PlainFields) => unknown) =>
  Object.fromEntries(PLAIN_FIELDS.map((field) => [field, valueOf(field)])) as unknown as PlainFields

/** All plain fields, each from the first of these that has it. */
export const plainFieldsOf = (...sources: readonly Source[]): PlainFields =>
  fill((field) => sources.map((source) => source[field]).find(isSet) ?? UNSET_FIELDS[field])

const isSet = (value: unknown) => value !== undefined && value !== null

/** Brings two sides together: what was changed here since `base` stays, all else is theirs. */
export function mergePlainFields(ours: Source, theirs: Source, base: Source | undefined): PlainFields {
  const [here, there] = [plainFieldsOf(ours), plainFieldsOf(theirs, ours)]
  return fill((field) => (isChanged(field, here, base) ? here[field] : there[field]))
}

export const havePlainFieldsChanged = (memo: Source, base: Source | undefined): boolean =>
  PLAIN_FIELDS.some((field) => isChanged(field, plainFieldsOf(memo), base))

/** Rows of older clients don't say what a field was: then it counts as unchanged. */
const isChanged = (field: keyof PlainFields, memo: PlainFields, base: Source | undefined): boolean =>
  base?.[field] !== undefined && memo[field] !== base[field]
