/**
 * What the chat keeps on this device alone: votes, the quotes of sent messages, and the unsent draft. Each record
 * has an owner, one user at one installation of the service. Without an owner nothing is read or written.
 *
 * Signing out removes all of them, and `pageStorage` then lets no window write them back.
 */
import { oneOf, parseJson } from '@common/checks'
import { pageStorage } from '@web/store'
import { recordOf, textOf } from '../protocol/loose'
import { type AgentQuote, normalizeQuote, type QuoteRecord, quoteRecordFor } from './quotes'

export type Vote = 'like' | 'dislike' | ''

interface MessageIds {
  responseId?: string
  clientMessageId?: string
}

export const VOTE_KEY_PREFIX = 'agent_chat_vote_v1_'
export const AGENT_CHAT_DRAFT_STORAGE_KEY = 'draft:agent_chat_draft'

const isVote = oneOf('like', 'dislike')

export function messageActionOwnerKey(
  user: { id?: unknown; user_id?: unknown } | null,
  env = 'prod',
): string {
  const id = textOf(user?.id ?? user?.user_id)
  return id && `${env === 'test' || env === 'pre' ? env : 'prod'}_${encodeURIComponent(id)}`
}

const keyOf = (kind: string, owner: string, item: string) =>
  owner && `agent_chat_${kind}_v1_${owner}_${encodeURIComponent(item)}`

const read = (key: string) => recordOf(key && parseJson(pageStorage.get(key)))

function write(key: string, record: object | null): void {
  if (key) pageStorage.set(key, record && JSON.stringify(record))
}

const voteKey = (owner: string, responseId: string) =>
  responseId && keyOf('vote', owner, `assistant:${responseId}`)

export function getStoredVote(owner: string, responseId: string): Vote {
  const key = voteKey(owner, responseId)
  const { v, value } = read(key)
  // Older versions stored the bare word.
  const vote = v === 1 ? value : pageStorage.get(key)
  return isVote(vote) ? vote : ''
}

export const setStoredVote = (owner: string, responseId: string, value: Vote, conversationId = ''): void =>
  write(
    voteKey(owner, responseId),
    value ? { v: 1, value, conversationId: conversationId || undefined } : null,
  )

const quoteKeys = (owner: string, { responseId, clientMessageId }: MessageIds) =>
  [responseId && `response:${responseId}`, clientMessageId && `client:${clientMessageId}`].flatMap((item) =>
    item ? keyOf('quote', owner, item) : [],
  )

export const findQuoteRecord = (owner: string, message: MessageIds & { text: string }): QuoteRecord | null =>
  quoteKeys(owner, message)
    .map((key) => quoteRecordFor(message.text, read(key)))
    .find(Boolean) ?? null

export function storeQuoteRecord(
  owner: string,
  ids: MessageIds,
  record: QuoteRecord,
  conversationId = '',
): void {
  for (const key of quoteKeys(owner, ids))
    write(key, { ...record, conversationId: conversationId || undefined })
}

export function removeClientQuoteRecord(owner: string, clientMessageId: string): void {
  for (const key of quoteKeys(owner, { clientMessageId })) write(key, null)
}

export function removeConversationRecords(owner: string, conversationId: string): void {
  if (!owner || !conversationId) return
  const prefixes = [keyOf('vote', owner, ''), keyOf('quote', owner, '')]
  for (const key of pageStorage.keys())
    if (prefixes.some((prefix) => key.startsWith(prefix)) && read(key).conversationId === conversationId)
      pageStorage.remove(key)
}

export const quoteDraftKey = (owner: string): string =>
  owner && `draft:${keyOf('quote_draft', owner, 'composer')}`

/** A stored quote belongs to the very text that it was stored with. */
export function readQuoteDraft(owner: string, draft: string): AgentQuote | null {
  const { v, body, quote } = read(quoteDraftKey(owner))
  return v === 1 && body === draft ? normalizeQuote(quote) : null
}

export const writeQuoteDraft = (owner: string, body: string, quote: AgentQuote | null): void =>
  write(quoteDraftKey(owner), quote && { v: 1, body, quote })
