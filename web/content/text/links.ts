/** Turns the addresses in a memo's text into links. */
import { ADDRESS } from '@common/memos/webAddresses'
import { SERVICE_DOMAIN } from '@common/pages/memoAddress'
import { element, replaceMatches, textRuns } from './nodes'

/** Drawn in the colour of the text. The pointer meets the link around it. */
export const MEMO_LINK_SVG =
  '<svg width="14" height="14" viewBox="0 0 12 12" aria-hidden="true" style="pointer-events:none">' +
  '<path fill="currentColor" fill-rule="evenodd" d="M6 0a6 6 0 1 1 0 12A6 6 0 0 1 6 0ZM4.4 3.5v1h2.4L3.6 7.7l.7.7 3.2-3.2v2.4h1V3.5Z"/></svg>'

const MEMO_LINK_STYLE =
  'display:inline-flex;align-items:center;vertical-align:middle;position:relative;top:-1px;'

const MEMO_PAGE = `${SERVICE_DOMAIN}/mine/?memo_id=`
const ADDRESSES = new RegExp(ADDRESS, 'g')

const LONGEST_LABEL = 30

/** The host alone: addresses are long, and memos are short. */
function labelOf(address: string): string {
  try {
    return `${new URL(address).hostname}...`
  } catch {
    const label = address.replace(/^https?:\/\//i, '')
    return label.length > LONGEST_LABEL ? `${label.slice(0, LONGEST_LABEL)}...` : label
  }
}

/** Whether a link, or the part of it that is selected, reads shorter than its address. */
export function isShortened(link: Element): boolean {
  const address = link.getAttribute('href')!
  return (
    link.textContent !== '' && link.textContent !== address && labelOf(address).includes(link.textContent)
  )
}

export function linkAddresses(root: HTMLElement): void {
  const link = (address: string, text: string) =>
    element(root, 'a', { href: address, class: 'blank_memo_link' }, text)

  function draw([match, slug, webAddress]: RegExpExecArray) {
    if (slug) {
      const attributes = { href: match, slug, class: 'inner_memo_link', style: MEMO_LINK_STYLE }
      const memoLink = element(root, 'a', { ...attributes, 'aria-label': 'MEMO' })
      memoLink.innerHTML = MEMO_LINK_SVG
      return [memoLink]
    }
    if (webAddress) {
      if (webAddress.includes(MEMO_PAGE)) return null
      const target = /^www\./i.test(webAddress) ? `https://${webAddress}` : webAddress
      return [link(target, labelOf(target))]
    }
    return /^https?:/i.test(match) ? null : [link(match, match)]
  }

  for (const text of textRuns(root))
    if (/:|www\./i.test(text.data) && !text.parentElement?.closest('a')) replaceMatches(text, ADDRESSES, draw)
}
