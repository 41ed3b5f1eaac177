/** A quote of the agent's words travels inside the user's message: "[引用: the words]", a line feed, the message. */
import { isText } from '@common/checks'
import { recordOf } from '../protocol/loose'

export interface AgentQuote {
  text: string
  /** The answer that the words come from. */
  responseId: string
  /** Whether the answer has more words before and after them. */
  omission: { leading: boolean; trailing: boolean }
}

/** What the text of a sent message cannot hold about its quote. */
export interface QuoteRecord {
  v: 1
  quote: AgentQuote
  body: string
  wireText: string
}

type ShownQuote = Pick<AgentQuote, 'text'> & Partial<AgentQuote>

const OPENING = '[引用: '

export function normalizeQuote(candidate: unknown): AgentQuote | null {
  const { text, responseId, omission } = recordOf(candidate)
  if (!isText(text) || !text.trim() || !isText(responseId) || !responseId) return null
  const { leading, trailing } = recordOf(omission)
  return { text, responseId, omission: { leading: leading === true, trailing: trailing === true } }
}

export function buildQuoteWireText(candidate: unknown, body = ''): string {
  const quote = normalizeQuote(candidate)
  return (quote ? `${OPENING}${quote.text}]\n${body}` : body).trim()
}

export function buildQuoteRecord(candidate: unknown, body = ''): QuoteRecord | null {
  const quote = normalizeQuote(candidate)
  return quote && { v: 1, quote, body: body.trimEnd(), wireText: buildQuoteWireText(quote, body) }
}

/** The record, if it is sound and belongs to a message with this text. */
export function quoteRecordFor(text: string, candidate: unknown): QuoteRecord | null {
  const { v, quote, body, wireText } = recordOf(candidate)
  const record = v === 1 && isText(body) ? buildQuoteRecord(quote, body) : null
  return record?.wireText === text && wireText === text ? record : null
}

/** Where the quote's end is in doubt, the text counts as having none. */
export function parseQuoteWireText(wireText: string): { quote: ShownQuote; body: string } | null {
  const text = wireText.replaceAll('\r\n', '\n')
  if (!text.startsWith(OPENING)) return null
  const ends: { place: number; depth: number }[] = []
  for (let place = OPENING.length, depth = 1; place < text.length; place++) {
    if (text[place] === '[') depth++
    if (text[place] !== ']') continue
    depth--
    if ((text[place + 1] ?? '\n') === '\n') ends.push({ place, depth })
  }
  if (ends.length > 1 && ends.some(({ depth }) => depth < 0)) return null
  const end = ends.length === 1 ? ends[0] : ends.find(({ depth }) => depth === 0)
  const words = end ? text.slice(OPENING.length, end.place) : ''
  return end && words.trim() ? { quote: { text: words }, body: text.slice(end.place + 2) } : null
}

export function quotePresentation(message: { role: string; text: string; quoteRecord?: QuoteRecord | null }) {
  if (message.role !== 'user') return null
  const record = quoteRecordFor(message.text, message.quoteRecord)
  return record ? { quote: record.quote, body: record.body } : parseQuoteWireText(message.text)
}

export function getAgentQuoteDisplayText({ text, omission }: ShownQuote): string {
  const before = omission?.leading && !text.startsWith('…') ? '…' : ''
  const after = omission?.trailing && !text.endsWith('…') ? '…' : ''
  return before + text + after
}

/** The title of a conversation is its first message, which may begin with a quote, or be cut off inside it. */
export function stripAgentQuoteTitle(title: unknown): string {
  const text = isText(title) ? title.trim() : ''
  if (!/^\[引用[:：]/.test(text)) return isText(title) ? title : ''
  let depth = 0
  for (const { 0: bracket, index } of text.matchAll(/[[\]]/g)) {
    depth += bracket === '[' ? 1 : -1
    if (depth === 0) return text.slice(index + 1).trim()
  }
  return ''
}
