/**
 * What a page keeps in local storage. Everything there is outside data: an older version wrote it, or
 * another window, or somebody's hands. So each value is checked where it is read, and a damaged one
 * counts as missing: a page must always start.
 */
import { type Check, isNumber, isText, oneOf, parseJson } from '@common/checks'
import type { TextStorage } from '@web/services'

/** How a value is written as text. */
export interface StoredFormat<Value> {
  /** Gets null where nothing is stored. Never throws. */
  read(text: string | null): Value
  /** Null removes the key. */
  write(value: Value): string | null
}

export interface StoredValue<Value> {
  readonly key: string
  read(): Value
  write(value: Value): void
  remove(): void
}

export interface PageStorage {
  get(key: string): string | null
  set(key: string, text: string | null): void
  remove(key: string): void
  /** Gives a text another key. It stays where it is when that can't be done. */
  move(from: string, to: string): void
  keys(): string[]
  /** Tells the key that another window has changed, null for all of them. */
  onOtherWindowChange: TextStorage['onOtherWindowChange']
  /** The keys that this page has written. */
  readonly written: ReadonlySet<string>
  /** True once the account has left this page. */
  readonly isSealed: boolean
  /**
   * From now on nothing is written any more. Until the page loads anew, late answers and timers still
   * change the store; without the seal they would write the former user's data back.
   */
  seal(): void
  /** Somebody signs in on this page: what it writes from now on is theirs. A sealed page stays sealed. */
  beginSession(): void
}

/** Grows with every sign-out, and outlasts everything. */
export const SESSION_GENERATION = 'kovra_auth_gen'

export function createPageStorage(storage: TextStorage): PageStorage {
  const written = new Set<string>()
  let isSealed = false
  let generation = storage.getItem(SESSION_GENERATION)
  /** Another window may have signed the user out already: the news takes a moment to arrive. */
  const isOver = () => isSealed || storage.getItem(SESSION_GENERATION) !== generation
  return {
    written,
    get isSealed() {
      return isSealed
    },
    seal: () => void (isSealed = true),
    beginSession: () => void (generation = storage.getItem(SESSION_GENERATION)),
    get: (key) => storage.getItem(key),
    keys: () => storage.keys(),
    onOtherWindowChange: (listener) => storage.onOtherWindowChange(listener),
    remove: (key) => storage.removeItem(key),
    set(key, text) {
      if (isOver()) return
      written.add(key)
      try {
        if (text === null) storage.removeItem(key)
        else storage.setItem(key, text)
      } catch (error) {
        // The storage is full. The value holds until the page closes, and nothing else may stop for it.
        console.warn(`Failed to store ${key}`, error)
      }
    },
    move(from, to) {
      const text = storage.getItem(from)
      if (text === null || isOver()) return
      // A full storage has no room for it twice.
      storage.removeItem(from)
      try {
        storage.setItem(to, text)
      } catch (error) {
        storage.setItem(from, text)
        console.warn(`Failed to move ${from}`, error)
      }
    },
  }
}

/** The storage of the page that is open. */
export let pageStorage: PageStorage

export const usePageStorage = (storage: PageStorage) => void (pageStorage = storage)

/** One value under one key: `storedValue('theme', asOneOf('auto', 'light', 'dark'))`. */
export const storedValue = <Value>(key: string, format: StoredFormat<Value>): StoredValue<Value> => ({
  key,
  read: () => format.read(pageStorage.get(key)),
  write: (value) => pageStorage.set(key, format.write(value)),
  remove: () => pageStorage.remove(key),
})

export const asText = (): StoredFormat<string | null> => ({
  read: (text) => text || null,
  write: (value) => value,
})

/** One of a few words; the first stands for a missing one. */
export const asOneOf = <const Option extends string>(
  ...options: [Option, ...Option[]]
): StoredFormat<Option> => {
  const isOption = oneOf(...options)
  return { read: (text) => (isOption(text) ? text : options[0]), write: (value) => value }
}

export const asNumber = (missing: number): StoredFormat<number> => ({
  read: (text) => (text && isNumber(Number(text)) ? Number(text) : missing),
  write: String,
})

export const asFlag = (missing: boolean): StoredFormat<boolean> => ({
  read: (text) => (text ? text !== 'false' && text !== '0' : missing),
  write: String,
})

/** Stored as JSON. What does not parse or fails the check counts as missing. */
export const asJson = <Value>(check: Check<Value>, missing: () => Value): StoredFormat<Value> => ({
  read(text) {
    const value = parseJson(text)
    return check(value) ? value : missing()
  },
  write: (value) => (value === null ? null : JSON.stringify(value)),
})

/** A stored list; entries that fail the check are left out. */
export const asList = <Item>(isItem: Check<Item>): StoredFormat<Item[]> => ({
  read(text) {
    const value = parseJson(text)
    return Array.isArray(value) ? value.filter(isItem) : []
  },
  write: JSON.stringify,
})

export const asTexts = () => asList(isText)
