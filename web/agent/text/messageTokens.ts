/** Finds the web addresses in what the user wrote, and tells those of memos from the others. */
import { splitAtAddresses } from '@common/memos/webAddresses'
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

/** The slug of the memo that an address leads to; empty for any other address. */
export function memoSlugOf(address: string): string {
  if (!URL.canParse(address)) return ''
  const { protocol, hostname, pathname, searchParams } = new URL(address)
  const isOurs = /^https?:$/.test(protocol) && `.${hostname}`.endsWith(`.${SERVICE_DOMAIN}`)
  return isOurs && /^\/mine\/?$/.test(pathname) ? (searchParams.get('memo_id') ?? '') : ''
}

/** The values of the tokens, joined, are the text again. */
export function tokenizeMessageText(text = ''): MessageTextToken[] {
  const tokens = splitAtAddresses(text).map(({ text: value, isAddress }): MessageTextToken => {
    if (!isAddress) return { type: 'text', value }
    const memoSlug = memoSlugOf(value)
    return { type: 'link', value, kind: memoSlug ? 'memo' : 'external', memoSlug }
  })
  return tokens.length > 0 ? tokens : [{ type: 'text', value: '' }]
}

export const linksIn = (text: string): LinkToken[] =>
  tokenizeMessageText(text).filter((token) => token.type === 'link')

export const getLinkLabel = ({ value, memoSlug }: LinkToken, labels: MemoLabels): string =>
  (memoSlug && [labels[value], labels[memoSlug]].find((label) => typeof label === 'string')) || value
