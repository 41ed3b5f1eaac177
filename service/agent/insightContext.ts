import type { Backend } from '../backend'
import { findInsight } from '../insight/insights'

/** What a conversation shows of the insight that it continues. Null when the insight is gone. */
export function insightCardOf(backend: Backend, account: number, anyId: string) {
  const insight = findInsight(backend, account, anyId)
  return insight && { insight_id: insight.insight_id, chat_id: insight.chat_id, title: insight.title }
}
