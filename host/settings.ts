import { existsSync, readFileSync, renameSync, rmSync } from 'node:fs'
import { isDeepStrictEqual } from 'node:util'
import { isRecord, isText, type Check } from '@common/checks'
import { writeSafely } from './writeSafely'

type Settings = Record<string, unknown>

/**
 * The host's settings, one JSON file. Each "." of a key steps into a nested record, so a key made from
 * a version, "updateError-5.25.42", lies three levels deep.
 *
 * No operation throws: a setting that can't be read is its default, one that can't be written is forgotten.
 */
export class StoreManager {
  private settings: Settings

  constructor(private readonly path: string) {
    this.settings = readSettings(path)
  }

  get(key: string): unknown
  /** Answers the default also for a value of another form: the file may have been edited by hand. */
  get<Value>(key: string, fallback: Value, isValid: Check<Value>): Value
  get(key: string, fallback?: unknown, isValid: Check<unknown> = isPresent): unknown {
    return attempt(`Failed to get key "${key}":`, fallback, () => {
      const value = step(this.settings, partsOf(key))
      return isValid(value) ? value : fallback
    })
  }

  set(key: string, value: unknown): boolean {
    return attempt(`Failed to set key "${key}":`, false, () => {
      const parts = partsOf(key)
      // Each start of the page tells the same again.
      if (isDeepStrictEqual(step(this.settings, parts), value)) return true
      const name = parts.pop()!
      const settings = structuredClone(this.settings)
      let record = settings
      for (const part of parts) {
        const inner = Object.hasOwn(record, part) ? record[part] : null
        record = record[part] = isRecord(inner) ? inner : {}
      }
      record[name] = value
      return this.save(settings)
    })
  }

  /** Sets each key by itself: one that fails doesn't stop the others. Answers whether all were set. */
  setMultiple(values: Settings): boolean {
    return attempt('Failed to set multiple values:', false, () => {
      if (!isRecord(values)) throw new Error('Data must be an object')
      return Object.entries(values).filter(([key, value]) => !this.set(key, value)).length === 0
    })
  }

  has(key: string): boolean {
    if (!isText(key) || key === '') return false
    return attempt(`Failed to check key "${key}":`, false, () => isPresent(step(this.settings, partsOf(key))))
  }

  /** For a setting that no longer means anything. Answers whether there was one. */
  delete(key: string): boolean {
    return attempt(`Failed to delete key "${key}":`, false, () => {
      const parts = partsOf(key)
      if (!this.has(key)) return false
      const settings = structuredClone(this.settings)
      const name = parts.pop()!
      delete (step(settings, parts) as Settings)[name]
      return this.save(settings)
    })
  }

  /** For host code that lets the client start afresh. */
  clear(): boolean {
    return attempt('Failed to clear store:', false, () => {
      console.log('Clearing all store data')
      return this.save({})
    })
  }

  getAll(): Settings {
    return structuredClone(this.settings)
  }

  /** How many keys there are, and where they lie: for support, when settings seem to be lost. */
  getSize(): number {
    return Object.keys(this.settings).length
  }

  getPath(): string {
    return this.path
  }

  private save(settings: Settings): true {
    writeSafely(this.path, JSON.stringify(settings, null, 2))
    this.settings = settings
    return true
  }
}

/** A file that isn't a JSON object is moved aside: with it in place, every start would fail. */
function readSettings(path: string): Settings {
  if (!existsSync(path)) return {}
  try {
    const settings: unknown = JSON.parse(readFileSync(path, 'utf8'))
    if (isRecord(settings)) return settings
  } catch (error) {
    if (!(error instanceof SyntaxError)) throw error
  }
  console.error(`${path} holds no settings: it is kept as ${path}.bad, and the defaults are used`)
  rmSync(`${path}.bad`, { force: true })
  renameSync(path, `${path}.bad`)
  return {}
}

const isPresent = (value: unknown): value is unknown => value !== undefined

function partsOf(key: string): string[] {
  if (!isText(key) || key === '') throw new Error('Key must be a non-empty string')
  const parts = key.split('.')
  if (parts.includes('__proto__')) throw new Error('Key names no setting')
  return parts
}

function step(settings: Settings, parts: readonly string[]): unknown {
  let value: unknown = settings
  for (const part of parts) value = isRecord(value) && Object.hasOwn(value, part) ? value[part] : undefined
  return value
}

function attempt<Result>(prefix: string, fallback: Result, run: () => Result): Result {
  try {
    return run()
  } catch (error) {
    console.error(prefix, error)
    return fallback
  }
}
