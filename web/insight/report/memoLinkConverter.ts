/** A report refers to memos by number: "[MEMO](3)". Models also write square brackets, or one of each. */
const MEMO_LINK_REGEX = /\[MEMO\][([](\d+)[)\]]/g
const TEXT_MEMO_LINK_REGEX = new RegExp(`${MEMO_LINK_REGEX.source},?`, 'g')

export const REFERENCE_CLASS = 'memo-reference'

/** A filled circle with an arrow that points up and to the right. */
const SVG_TEMPLATE =
  `<span class="${REFERENCE_CLASS}"><svg data-href="$1" width="12" height="16" viewBox="0 0 12 12">` +
  '<circle cx="6" cy="6" r="6"></circle><path d="M4 8l4-4M4.8 4H8v3.2"></path></svg></span>'

export const MemoLinkConverter = {
  convertToSvg: (text: string): string => text.replace(MEMO_LINK_REGEX, SVG_TEMPLATE).replaceAll(']。', '。'),
  /** For copies and pictures, where a reference would lead nowhere. */
  removeLinks: (text: string): string => text.replace(TEXT_MEMO_LINK_REGEX, '').replace(/,{2,}/g, ','),
  /** While a text is being typed, half a reference waits for its other half. */
  withoutOpenLink: (text: string): string => text.replace(/\[(M(E(M(O(\]([([]\d*)?)?)?)?)?)?$/, ''),
}
