import { shallowRef, watch, type Ref } from 'vue'
import { storedValue, type StoredFormat } from '@web/store'

const asTyped: StoredFormat<string> = { read: (text) => text ?? '', write: (text) => text || null }

/** A value that outlasts a reload and the lock. */
export function useKept<Value>(key: string, format: StoredFormat<Value>): Ref<Value> {
  const stored = storedValue(key, format)
  const value = shallowRef(stored.read()) as Ref<Value>
  watch(value, stored.write, { flush: 'sync' })
  return value
}

/** Only the text counts as unsent work, which the user is asked about at sign-out. */
export const useDraft = (name: string): Ref<string> => useKept(`draft:${name}`, asTyped)

/** The key of what was chosen beside the text. */
export const choiceKey = (name: string, choice: 'type' | 'logs' | 'files'): string => `${name}:${choice}`

/** Works also when the view has gone meanwhile. */
export function discardDraft(name: string): void {
  const choices = (['type', 'logs', 'files'] as const).map((choice) => choiceKey(name, choice))
  for (const key of [`draft:${name}`, ...choices]) storedValue(key, asTyped).remove()
}
