/**
 * A copy that the database can store. Views hand over records that they watch for changes, and the
 * platform refuses to copy those. Picked files and the like stay as they are.
 */
export function toPlain<Value>(value: Value): Value {
  if (Array.isArray(value)) return value.map(toPlain) as Value
  if (!isPlainObject(value)) return value
  const entries = Object.entries(value).filter(([, field]) => typeof field !== 'function')
  return Object.fromEntries(entries.map(([name, field]) => [name, toPlain(field)])) as Value
}

function isPlainObject(value: unknown): value is object {
  if (typeof value !== 'object' || value === null) return false
  const prototype = Object.getPrototypeOf(value)
  return prototype === Object.prototype || prototype === null
}
