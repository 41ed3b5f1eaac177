/**
 * Talking with the agent about an insight. When the agent has to be set up first, a record of the wish is kept
 * for half an hour, and the chat takes it up once the agent is there.
 */
import { isRecord, parseJson } from '@common/checks'
import { environment } from '@web/services'
import { pageStorage, useRootStore } from '@web/store'
import { recordOf, textOf, trimmed } from '../protocol/loose'

export interface InsightCard {
  insight_id: string
  chat_id: string
  title: string
}

export interface InsightContext {
  insight_id: string
  chat_id: string
  /** The conversation that is about the insight already; empty before its first turn. */
  conversation_id: string
  deleted: boolean
  insight_card: InsightCard | null
}

export interface FollowupReturn {
  accountId: string
  /** The insight's id, or its chat id where that is not known. */
  returnId: string
  insightId: string
  createdAt: number
}

type OnboardingEntry = { entry_source: string; entry_insight_id?: string }

const FOLLOWUP_VALID_MS = 30 * 60_000

export const currentUserId = (): string => textOf(useRootStore().me?.id)

/** The id of an insight is all digits. Any other text is the id of its chat. */
export const isNumericInsightId = (id: unknown): boolean => /^\d+$/.test(trimmed(id))
export const canonicalInsightId = (id: unknown): string => (isNumericInsightId(id) ? trimmed(id) : '')

export function normalizeInsightCard(card: unknown): InsightCard | null {
  if (!isRecord(card)) return null
  const insight_id = canonicalInsightId(card.insight_id)
  const chat_id = trimmed(card.chat_id) || (insight_id ? '' : trimmed(card.insight_id))
  return insight_id || chat_id ? { insight_id, chat_id, title: trimmed(card.title) } : null
}

export function normalizeInsightContext(answer: unknown): InsightContext {
  const data = recordOf(answer)
  const insight = recordOf(data.insight)
  const card = recordOf(data.insight_card ?? data.card)
  const insight_id = canonicalInsightId(insight.insight_id ?? insight.id ?? data.insight_id)
  const chat_id = trimmed(data.chat_id ?? insight.chat_id ?? (insight_id ? '' : data.insight_id))
  const titles = [card.title, insight.formatted_title, insight.title, data.formatted_title, data.title]
  return {
    insight_id,
    chat_id,
    conversation_id: trimmed(data.conversation_id ?? insight.conversation_id),
    deleted: [data, insight].some(({ deleted, status }) => deleted === true || status === 'deleted'),
    insight_card: normalizeInsightCard({
      insight_id: insight_id || card.insight_id,
      chat_id: chat_id || card.chat_id,
      title: titles.map(trimmed).find(Boolean),
    }),
  }
}

export const contextInsightId = (answer: unknown): string => normalizeInsightContext(answer).insight_id

export const canOpenInsightChat = (
  state: { initialized?: boolean } | null,
  context: InsightContext,
): boolean => Boolean(context.conversation_id || state?.initialized)

const followupKey = (user: string) => `agent_insight_followup_return_${user}`

export function saveFollowupReturn(id: string, user = currentUserId(), insightId = ''): void {
  if (!trimmed(id) || !user) return
  const record: FollowupReturn = {
    accountId: user,
    returnId: trimmed(id),
    insightId: canonicalInsightId(insightId) || canonicalInsightId(id),
    createdAt: environment.clock.now(),
  }
  pageStorage.set(followupKey(user), JSON.stringify(record))
}

export function readFollowupReturn(user = currentUserId()): FollowupReturn | null {
  const { accountId, returnId, insightId, createdAt } = recordOf(
    parseJson(pageStorage.get(followupKey(user))),
  )
  const isFresh = environment.clock.now() - Number(createdAt) <= FOLLOWUP_VALID_MS
  if (!user || accountId !== user || !isFresh) return null
  return { accountId, returnId: textOf(returnId), insightId: textOf(insightId), createdAt: Number(createdAt) }
}

export const followupReturnId = (user = currentUserId()): string => readFollowupReturn(user)?.returnId ?? ''

export function clearFollowupReturn(user = currentUserId()): string {
  const id = followupReturnId(user)
  pageStorage.remove(followupKey(user))
  return id
}

/** Tells the service where the user came from when the agent is set up. An insight without an id can't be named. */
export function onboardingEntrySource(): OnboardingEntry {
  const entry_insight_id = canonicalInsightId(readFollowupReturn()?.insightId)
  return entry_insight_id
    ? { entry_source: 'insight_detail', entry_insight_id }
    : { entry_source: 'agent_home' }
}
