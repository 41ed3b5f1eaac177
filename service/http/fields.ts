import type { Parameters, ParameterValue } from '@common/service/signature'

/**
 * The parameters of a request, read with the type that an endpoint needs. They come from outside and may be
 * anything; in a query everything is text.
 */
export class Fields {
  constructor(readonly all: Parameters) {}

  has(name: string): boolean {
    return this.all[name] !== undefined && this.all[name] !== null
  }

  /** Empty when absent. */
  text(name: string): string {
    const value = this.all[name]
    return typeof value === 'string' ? value : typeof value === 'number' ? String(value) : ''
  }

  /** False when absent. In a query "true" is a text. */
  flag(name: string): boolean {
    return this.all[name] === true || this.all[name] === 'true'
  }

  /** Null when absent or no whole number. */
  integer(name: string): number | null {
    return toInteger(this.all[name])
  }

  /** Null when absent, so that an endpoint can tell "leave as it is" from "none". */
  texts(name: string): string[] | null {
    const value = this.all[name]
    if (!Array.isArray(value)) return null
    return value.filter((element) => typeof element === 'string')
  }

  integers(name: string): number[] | null {
    const value = this.all[name]
    if (!Array.isArray(value)) return null
    return value.map(toInteger).filter((element) => element !== null)
  }
}

function toInteger(value: ParameterValue): number | null {
  if (typeof value !== 'number' && (typeof value !== 'string' || value.trim() === '')) return null
  const number = Number(value)
  return Number.isSafeInteger(Math.trunc(number)) ? Math.trunc(number) : null
}
