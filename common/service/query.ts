import type { Parameters, ParameterValue } from './signature'

/**
 * Writes parameters as the query of an address. A query knows texts only, so `false`, which would read
 * as a text again, is left out like an absent value. Lists are written as "key[]", one pair an element.
 */
export function writeQuery(parameters: Parameters): string {
  const query = new URLSearchParams()
  for (const [key, value] of Object.entries(parameters)) {
    if (value === null || value === undefined || value === false) continue
    if (Array.isArray(value)) for (const element of value) query.append(`${key}[]`, textOf(element))
    else query.append(key, textOf(value))
  }
  return query.toString()
}

/** The parameters of a query, as `writeQuery` wrote them. */
export function readQuery(query: string): Parameters {
  const parameters: Record<string, string | string[]> = {}
  for (const [name, value] of new URLSearchParams(query)) {
    const key = name.endsWith('[]') ? name.slice(0, -2) : name
    const elements = parameters[key]
    if (key === name) parameters[name] = value
    else if (Array.isArray(elements)) elements.push(value)
    else parameters[key] = [value]
  }
  return parameters
}

/** A value as it travels in a query or in a signature. */
export function textOf(value: ParameterValue): string {
  return typeof value === 'object' && value !== null ? JSON.stringify(value) : String(value)
}
