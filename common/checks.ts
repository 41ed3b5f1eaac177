/** Checks for what comes from outside: messages, files, answers. The code behind them trusts the type. */
export type Check<Value> = (value: unknown) => value is Value

export const isText = (value: unknown): value is string => typeof value === 'string'

export const isFlag = (value: unknown): value is boolean => typeof value === 'boolean'

export const isNumber = (value: unknown): value is number => Number.isFinite(value)

export const isRecord = (value: unknown): value is Record<string, unknown> =>
  typeof value === 'object' && value !== null && !Array.isArray(value)

/** What a stored or received text holds as JSON; undefined when there is none, or when it is damaged. */
export function parseJson(text: string | null | undefined): unknown {
  try {
    return text ? JSON.parse(text) : undefined
  } catch {
    return undefined
  }
}

export const oneOf =
  <const Option extends string>(...options: readonly Option[]): Check<Option> =>
  (value): value is Option =>
    (options as readonly unknown[]).includes(value)

export const listOf =
  <Value>(isItem: Check<Value>): Check<Value[]> =>
  (value): value is Value[] =>
    Array.isArray(value) && value.every(isItem)
