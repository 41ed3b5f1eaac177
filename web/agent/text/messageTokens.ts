/** Finds the web addresses in what the user wrote, and tells those of memos from the others. */
import { SERVICE_DOMAIN } from '@common/pages/memoAddress'

export interface LinkToken {
  type: 'link'
  value: string
  kind: 'memo' | 'external'
  memoSlug: string
}

export type MessageTextToken = { type: 'text'; value: string } | LinkToken

/** The titles of memos, by their address or by their slug. */
export type MemoLabels = Readonly<Record<string, string>>

const ADDRESS = /https?:\/\/[^\s<>"']+/gi
/** Chinese text goes on right behind an address: that of a memo ends with its slug. */
const MEMO_ADDRESS = new RegExp(
  `^https?://(?:[a-z\\d-]+\\.)*${SERVICE_DOMAIN.replaceAll('.', '\\.')}/mine/?\\?memo_id=[\\w-]+`,
  'i',
)
const CLOSING_SIGNS = /[.,!?;:，。！？；：)）\]】}]+$/

/** The slug of the memo that an address leads to; empty for any other address. */
export function memoSlugOf(address: string): string {
  if (!URL.canParse(address)) return ''
  const { protocol, hostname, pathname, searchParams } = new URL(address)
  const isOurs = /^https?:$/.test(protocol) && `.${hostname}`.endsWith(`.${SERVICE_DOMAIN}`)
  return isOurs && /^\/mine\/?$/.test(pathname) ? (searchParams.get('memo_id') ?? '') : ''
}

/** The values of the tokens, joined, are the text again. */
export function tokenizeMessageText(text = ''): MessageTextToken[] {
  const tokens: MessageTextToken[] = []
  const addresses = new RegExp(ADDRESS)
  let end = 0
  for (let match = addresses.exec(text); match; match = addresses.exec(text)) {
    const value = (MEMO_ADDRESS.exec(match[0]) ?? match)[0].replace(CLOSING_SIGNS, '')
    const memoSlug = memoSlugOf(value)
    if (match.index > end) tokens.push({ type: 'text', value: text.slice(end, match.index) })
    tokens.push({ type: 'link', value, kind: memoSlug ? 'memo' : 'external', memoSlug })
    addresses.lastIndex = end = match.index + value.length
  }
  if (end < text.length || tokens.length === 0) tokens.push({ type: 'text', value: text.slice(end) })
  return tokens
}

export const linksIn = (text: string): LinkToken[] =>
  tokenizeMessageText(text).filter((token) => token.type === 'link')

export const getLinkLabel = ({ value, memoSlug }: LinkToken, labels: MemoLabels): string =>
  (memoSlug && [labels[value], labels[memoSlug]].find((label) => typeof label === 'string')) || value
