import type { Backend } from '../backend'

/** What a conversation shows of the insight that it continues. Null when the insight is gone. */
export function insightCardOf(backend: Backend, account: number, anyId: string) {
  // This service keeps no insights yet.
  void [backend, account, anyId]
  const insight = null as { insight_id: string; chat_id: string; title: string } | null
  return insight && { insight_id: insight.insight_id, chat_id: insight.chat_id, title: insight.title }
}
