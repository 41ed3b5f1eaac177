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
  const parameters: Record<string, ParameterValue> = {}
  for (const [name, value] of new URLSearchParams(query)) {
    if (!name.endsWith('[]')) parameters[name] = value
    else {
      const key = name.slice(0, -2)
      const elements = parameters[key]
      parameters[key] = Array.isArray(elements) ? [...elements, value] : [value]
    }
  }
  return parameters
}

/** A value as it travels in a query or in a signature. */
export function textOf(value: ParameterValue): string {
  return typeof value === 'object' && value !== null ? JSON.stringify(value) : String(value)
}
