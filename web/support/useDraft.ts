import { ref, watch, type Ref } from 'vue'
import { asText, storedValue } from '@web/store'

const draftOf = (name: string) => storedValue(`draft:${name}`, asText())

/** A typed text that outlasts a reload and the lock. */
export function useDraft(name: string): Ref<string> {
  const text = ref(draftOf(name).read() ?? '')
  watch(text, (typed) => draftOf(name).write(typed || null), { flush: 'sync' })
  return text
}

/** Works also when the view has gone meanwhile. */
export const discardDraft = (name: string): void => draftOf(name).remove()
