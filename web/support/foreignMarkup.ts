/** Makes the markup of notices, chats and search results safe to show in a `ForeignText`. */
import { escapeText } from '@common/memos/markup'
import { WEB_ADDRESS } from '@common/memos/webAddresses'
import { parseOutOfSight, sanitizeHtmlStrict } from '@web/content/text/sanitize'

const ADDRESS_OR_BREAK = new RegExp(`(${WEB_ADDRESS}|\\r?\\n)`)

export function safeMarkup(markup: string, rewrite?: (root: HTMLElement) => void): string {
  const root = parseOutOfSight(sanitizeHtmlStrict(String(markup ?? '')))
  rewrite?.(root)
  return sanitizeHtmlStrict(root.innerHTML)
}

/** What the user typed is plain text, "a<b" too. The support side may write markup. */
export const formatContent = ({ role, content }: { role: string; content: string }): string =>
  safeMarkup(role === 'user' ? escapeText(String(content ?? '')) : content, addLinksAndBreaks)

function addLinksAndBreaks(parent: Element): void {
  const page = parent.ownerDocument
  const nodeOf = (piece: string, index: number) => {
    if (index % 2 === 0) return piece
    if (piece.endsWith('\n')) return page.createElement('br')
    return Object.assign(page.createElement('a'), { href: piece, textContent: piece })
  }
  for (const child of [...parent.childNodes])
    if (child instanceof Text) child.replaceWith(...child.data.split(ADDRESS_OR_BREAK).map(nodeOf))
    else if (child instanceof Element && child.tagName !== 'A') addLinksAndBreaks(child)
}
