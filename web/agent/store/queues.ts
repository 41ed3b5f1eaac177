/** Work that other views leave for the chat. It waits here until a conversation view is ready to take it. */
import { type Ref, ref } from 'vue'
import { trimmed } from '../protocol/loose'

function take<Value>(queue: Ref<Value>, empty: Value): Value {
  const { value } = queue
  queue.value = empty
  return value
}

export function createQueues() {
  const pendingPrompt = ref('')
  const pendingMemoRefs = ref<string[]>([])
  const pendingSessionId = ref('')
  return {
    pendingPrompt,
    queuePrompt: (text: unknown) => void (pendingPrompt.value = trimmed(text)),
    consumePrompt: () => take(pendingPrompt, ''),

    pendingMemoRefs,
    queueMemoReferences(links: unknown): void {
      if (Array.isArray(links))
        pendingMemoRefs.value = [...pendingMemoRefs.value, ...links.map(trimmed).filter(Boolean)]
    },
    consumePendingMemoRefs: () => [...take(pendingMemoRefs, [])],

    pendingSessionId,
    queuePendingSessionId: (id: unknown) =>
      void (pendingSessionId.value = trimmed(id) || pendingSessionId.value),
    consumePendingSessionId: () => take(pendingSessionId, ''),
  }
}
